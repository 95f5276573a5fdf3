import { operations, type Route } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { signIn, unanswered } from '../harness';
import { app, page, restart, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';

startForFile({ online: true, begin: () => signIn(page, service, '13900000000') });

const button = (name: string) => page.getByRole('button', { name, exact: true });
const open = async (key: 'plaza' | 'profile') =>
  (await appOf(page)).evaluate(({ actions }, next) => actions.setPage(next), key);
const count = (sql: string) => service.db.prepare<[], number>(sql).pluck().get() ?? 0;

/** Kills the application after it has sent the request; the service carries it out afterwards. */
async function loseAnswer(only: { route: Route }, press: () => Promise<void>): Promise<void> {
  const held = service.hold(only);
  await press();
  await held.arrived;
  expect(await marks()).toBe(1);
  await app.kill();
  held.release();
  await restart();
}
const marks = () => unanswered(page);

test('a tip is not paid again after a crash', async () => {
  const tips = () => count('select count(*) from tip');
  const before = tips();
  const tip = async () => {
    await open('plaza');
    await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
    await button('打赏').first().click();
    await button('打赏 100 Vond币').click();
  };
  await loseAnswer(operations.community.tip, tip);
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
  await transfer('500');
  await page.getByText('上一次的转入（2,000 Vond币）已经完成，这次没有再转').waitFor();
  expect(count('select count(*) from transfer')).toBe(1);
  await expect.poll(marks).toBe(0);
});
