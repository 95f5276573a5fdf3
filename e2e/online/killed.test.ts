/*
 * Plays paid actions whose answer is lost because the application dies, then repeats them and
 * counts rows in the service's database to see that they were carried out once. loseAnswer drives
 * most cases: it holds the request at the service, kills the application, lets the service finish
 * and restarts. The repeat then has to end in the message the test waits for. The tests share one
 * service database and one signed-in user, so they depend on their order: rows and purses stay as
 * earlier tests left them.
 */
import { operations, type Route } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { contentOf, moveCoins, type Purse } from '../../service/purses';
import { signIn, unanswered } from '../harness';
import { app, page, restart, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';

const USER = '13900000000';
startForFile({ online: true, begin: () => signIn(page, service, USER) });

const button = (name: string) => page.getByRole('button', { name, exact: true });
const open = async (key: 'plaza' | 'profile') =>
  (await appOf(page)).evaluate(({ actions }, next) => actions.setPage(next), key);
/**
 * Gives the first column of the first row, or 0 if there is no row, so it reads an id as well as a
 * count.
 */
const count = (sql: string) => service.db.prepare<[], number>(sql).pluck().get() ?? 0;

/** Kills the application after it has sent the request; the service carries it out afterwards. */
async function loseAnswer(
  only: { route: Route },
  press: () => Promise<void>,
  tries = 1,
): Promise<void> {
  // The hold comes before the press, so that the request can't slip through. The marks are read
  // while the application still runs, and the kill comes before the release, or the answer could
  // still reach the page.
  const held = service.hold(only);
  await press();
  await held.arrived;
  expect(await marks()).toBe(tries);
  await app.kill();
  held.release();
  await restart();
}
const marks = () => unanswered(page);

/** Leaves the user just what the next action costs, so nothing is left for a second payment. */
function leaveOnly(coins: number, purse: Purse = 'COIN'): void {
  const accountId = count(`select id from account where phone = '${USER}'`);
  // The amount is the difference to the wanted sum: with 730 in the purse and 100 wanted it is
  // -630, and an emptier purse gives a positive one.
  const { total } = contentOf(service.db, accountId, purse);
  moveCoins(service.db, {
    accountId,
    purse,
    transType: 'FREEZE',
    amount: coins - total,
    remark: '',
  });
}

test('a tip is not paid again after a crash', async () => {
  const tips = () => count('select count(*) from tip');
  const before = tips();
  leaveOnly(100);
  const tip = async () => {
    await open('plaza');
    await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
    await button('打赏').first().click();
    await page.getByText(/^余额：\d+ Vond币$/).waitFor();
    await button('打赏 100 Vond币').click();
  };
  await loseAnswer(operations.community.tip, tip);
  // The restart lost the open topic and dialog, so the repeat goes through all steps again.
  await tip();
  await page.getByText('上一次的打赏已经到账').waitFor();
  await button('确定').click();
  expect(tips()).toBe(before + 1);
  await expect.poll(marks).toBe(0);
});

test('earnings are not transferred again after a crash, even with another amount', async () => {
  const transfer = async (amount: string) => {
    await open('profile');
    await page.getByRole('tab', { name: /^收益结算/ }).click();
    await button('转入Vond币余额').click();
    await page.getByLabel('输入转入Vond币数量').fill(amount);
    await button('确认转入').click();
  };
  await loseAnswer(operations.pay.transferSettleToBalance, () => transfer('2000'));
  // The amount differs from the lost 2000 on purpose: the message must name the earlier amount,
  // and no row for 500 may appear.
  await transfer('500');
  await page.getByText('上一次的转入（2,000 Vond币）已经完成，这次没有再转').waitFor();
  await button('确定').click();
  expect(count('select count(*) from transfer')).toBe(1);
  await expect.poll(marks).toBe(0);
});

const REFUSAL = '操作太频繁';

test('all earnings are transferred once, even if the repeat is refused', async () => {
  const before = count('select count(*) from transfer');
  const only = operations.pay.transferSettleToBalance;
  const transfer = async () => {
    await open('profile');
    await page.getByRole('tab', { name: /^收益结算/ }).click();
    await button('转入Vond币余额').click();
    await button('确认转入').click();
  };
  await loseAnswer(only, transfer);
  // The service now refuses this request, so the repeat itself can't tell the application that the
  // first one went through.
  service.behave({ only, refusal: REFUSAL });
  await transfer();
  await page.getByText(/^上一次的转入（.*）已经完成，这次没有再转。$/).waitFor();
  await button('确定').click();
  expect(count('select count(*) from transfer')).toBe(before + 1);
  // Nothing is left, and nothing is open.
  await expect.poll(() => button('转入Vond币余额').isDisabled()).toBe(true);
  await expect.poll(marks).toBe(0);
});

test('an old transfer of the same amount is not taken for one that never arrived', async () => {
  // Fills the purse again, since the transfer of all earnings emptied it.
  leaveOnly(5000, 'EARNED');
  const uid = count(`select id from account where phone = '${USER}'`);
  // Stored while the earnings could not be read.
  await page.evaluate(([key, text]) => desk.kept.keep(key, text), [
    `unanswered:transfer ${uid}`,
    JSON.stringify({ amount: 2000, requestNo: 'n1' }),
  ] as const);
  await restart();
  // The service never received `n1`, but the 2000 moved by an earlier test is still in its table.
  // A match in amount alone must lead to "may be done", not to "done".
  service.behave({ only: operations.pay.transferSettleToBalance, refusal: REFUSAL });
  await open('profile');
  await page.getByRole('tab', { name: /^收益结算/ }).click();
  await button('转入Vond币余额').click();
  await button('确认转入').click();
  await page.getByText('可能已经完成：「收益明细」里有同样数量的一笔').waitFor();
  await button('确定').click();
});

test('a topic is published once, even if the repeat is refused', async () => {
  const only = operations.community.publish;
  leaveOnly(500);
  const publish = async () => {
    await open('plaza');
    await button('发布话题').click();
    await page.getByLabel('标题').fill('搬家');
    await page.getByLabel('正文').fill('今年合适吗？');
    await page.getByText(/^我的余额 \d+ Vond币$/).waitFor();
    await button('发布').click();
  };
  // Publishing leaves no mark on the page, hence 0 tries here.
  await loseAnswer(only, publish, 0);
  service.behave({ only, refusal: REFUSAL });
  await publish();
  await page.getByText('还没有回答').waitFor();
  expect(count(`select count(*) from topic where title = '搬家'`)).toBe(1);
});
