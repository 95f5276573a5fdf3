import { operations, type Route } from '@vondrel/bridge';
import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import type { PageKey } from '../../renderer/src/app/pageKeys';
import { changeAccount, signIn } from '../harness';
import { appOf } from '../harness/appState';
import { page, service, startForFile } from '../harness/forFile';

const ASKER = '13800138000';
const RESEARCHER = '13900000000';
startForFile({ online: true });

const button = (name: string | RegExp, within: Pick<Locator, 'getByRole'> = page) =>
  within.getByRole('button', { name, exact: true });
const dialog = () => page.getByRole('dialog').last();
const open = async (key: PageKey) =>
  (await appOf(page)).evaluate(({ actions }, next) => actions.setPage(next), key);
const rows = (sql: string) => service.db.prepare<[], object>(sql).all();

test('a tip is not paid by an account that signs in while the first one is looked for', async () => {
  await signIn(page, service, ASKER);
  await open('plaza');
  await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
  await button('打赏').first().click();
  const before = rows('select * from tip');
  const held = service.hold(operations.community.tipsByResponse);
  await button('打赏 100 Vond币').click();
  await held.arrived;
  // What is being sent can't be changed any more.
  expect(await button('500').isDisabled()).toBe(true);
  await changeAccount(page, service, RESEARCHER);
  held.release();
  await page.getByText('账号已更换，没有发送').waitFor();
  expect(rows('select * from tip')).toEqual(before);
  await button('打赏 100 Vond币').click();
  await dialog().getByText('现在登录的是「云山」').waitFor();
  await button('取消', dialog()).click();
  expect(rows('select * from tip')).toEqual(before);
});

/** The service carries these requests out after `release`, but the answer is lost. */
function holdAndLose(only: { route: Route }) {
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  const arrived = new Promise<void>((resolve) =>
    service.behave({ only, breaks: true, first: () => (resolve(), released) }),
  );
  return { arrived, release };
}
const told = '网络异常，请检查网络后重试';

test('a topic that may be out is not changed while it is sent, nor left with one press', async () => {
  await signIn(page, service, ASKER);
  await open('plaza');
  await button('发布话题').click();
  const title = dialog().getByLabel('标题');
  await title.fill('搬家');
  await dialog().getByLabel('正文').fill('今年合适吗？');
  const held = holdAndLose({ route: 'POST /study/consultation/{consultNo}/publish' });
  await button('发布').click();
  await held.arrived;
  expect(await title.isDisabled()).toBe(true);
  for (let times = 0; times < 4; times++) await page.keyboard.press('Escape');
  held.release();
  await dialog().getByText(told).waitFor();
  service.behave({});
  await button('取消').click();
  await page.getByText('话题可能已经发布，见「我的咨询」').waitFor();
  await button('确定').click();
  await dialog().waitFor({ state: 'hidden' });
});

test('each answer gets the judgement that the user sees, also after a lost reply', async () => {
  await signIn(page, service, ASKER);
  await open('home');
  const consultNo = await page.evaluate(async () => {
    const draft = { title: '两个回答', description: '请看', consultMode: 'PAID_CONSULT' as const };
    const made = await desk.community.saveDraft({
      ...draft,
      studyField: 'ZIWEI',
      consultFee: 400,
      consultType: 'OPEN',
      visibility: 'PUBLIC',
    });
    await desk.community.publish(made.consultNo);
    return made.consultNo;
  });
  const { id } = service.db
    .prepare<[string], { id: number }>('select id from account where phone = ?')
    .get(RESEARCHER)!;
  const answer = service.db.prepare(
    `insert into response (consultNo, userId, content, createTime, recognition)
     values (?, ?, ?, '2026-01-01 08:00:00', ?)`,
  );
  answer.run(consultNo, id, '第一个', null);
  answer.run(consultNo, id, '第二个', 'APPROVED');
  const judged = () =>
    service.db
      .prepare<[string], string | null>(
        'select recognition from response where consultNo = ? order by content',
      )
      .pluck()
      .all(consultNo);
  const response = (text: string) => page.locator('.response', { hasText: text });
  await open('plaza');
  await page.locator('.plaza-card', { hasText: '两个回答' }).click();

  // While 采纳 is being sent, the user opens the review of the other answer.
  const held = service.hold(operations.community.complete);
  await button('采纳', response('第一个')).click();
  await button('确定').click();
  await held.arrived;
  await button('去评价', response('第二个')).click();
  await dialog().getByLabel('文字评价').fill('给第二个');
  held.release();
  await expect.poll(judged).toEqual(['APPROVED', 'APPROVED']);
  await button('去评价', response('第一个')).waitFor({ state: 'attached' });
  expect(await dialog().getByLabel('文字评价').inputValue()).toBe('给第二个');

  for (const name of ['学术价值', '解析深度', '表述清晰度', '经典引用准确性'])
    await button(`${name} 4 分`).click();
  const judge = (name: RegExp) => dialog().getByRole('button', { name }).click();
  service.behave({ only: operations.community.complete, breaks: true });
  await judge(/^不认可/);
  await button('提交评价').click();
  await dialog().getByText(told).waitFor();
  service.behave({});
  expect(judged()).toEqual(['APPROVED', 'NOT_APPROVED']);
  await judge(/^认可/);
  await button('提交评价').click();
  await dialog().waitFor({ state: 'hidden' });
  expect(judged()).toEqual(['APPROVED', 'APPROVED']);
});

test('after a lost answer the page shows the payout account that the service has', async () => {
  await signIn(page, service, RESEARCHER);
  await open('profile');
  await page.getByRole('tab', { name: /^收益结算/ }).click();
  await page.getByText('138****5678 · 张*').click();
  const account = page.getByLabel('支付宝账号');
  await account.fill('13900001234');
  const held = holdAndLose(operations.profile.alipayBind);
  await button('确认更换').click();
  await held.arrived;
  for (const control of [account, button('取消')]) expect(await control.isDisabled()).toBe(true);
  held.release();
  await page.getByText(told).waitFor();
  service.behave({});
  await page.getByText('139****1234 · 张*').waitFor();
  // The former account can be bound again.
  await account.fill('13800005678');
  expect(await button('确认更换').isEnabled()).toBe(true);
  await button('取消').click();
});

test('the answer chosen for the next reply stays when the one before it has been sent', async () => {
  await signIn(page, service, ASKER);
  await open('home');
  await open('plaza');
  await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
  const replyTo = page.getByText(/^回复「/);
  const reply = page.getByLabel('回复', { exact: true });
  const answers = page.locator('.response');
  await button('回复', answers.first()).first().click();
  await reply.fill('一');
  const held = service.hold(operations.community.respond);
  await reply.press('Enter');
  await held.arrived;
  const first = await replyTo.textContent();
  await button('回复', answers.last()).click();
  await expect.poll(() => replyTo.textContent()).not.toBe(first);
  const next = await replyTo.textContent();
  held.release();
  await expect.poll(() => reply.inputValue()).toBe('');
  expect(await replyTo.textContent()).toBe(next);
});
