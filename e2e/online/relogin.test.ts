import { operations } from '@vondrel/bridge';
import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import type { PageKey } from '../../renderer/src/app/pageKeys';
import { pressForLogin, signIn } from '../harness';
import { appOf, isSettled } from '../harness/appState';
import { page, restart, service, startForFile } from '../harness/forFile';

const ASKER = '13800138000';
const RESEARCHER = '13900000000';

startForFile({ online: true, begin: () => signIn(page, service, ASKER) });

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const dialog = () => page.getByRole('dialog').last();
const open = async (key: PageKey) => {
  await isSettled(page);
  await (await appOf(page)).evaluate(({ actions }, next) => actions.setPage(next), key);
};
const ownTopics = () =>
  page.evaluate(async () => (await desk.community.myAsked()).list.map(({ title }) => title));

/** Signs in with the login dialog. */
async function logIn(phone: string): Promise<void> {
  await page.getByLabel('手机号').fill(phone);
  await button('获取验证码').click();
  await page.getByText('验证码已发送').waitFor();
  await page.getByLabel('验证码', { exact: true }).fill(service.codeFor(phone));
  await dialog().getByRole('button', { name: '登录', exact: true }).click();
  await page.getByLabel('手机号').waitFor({ state: 'detached' });
}

/** Ends the login at the service, presses the button, and signs in with this number. */
async function signInAgain(press: Locator, phone: string): Promise<void> {
  service.db.exec('delete from login; delete from session');
  await pressForLogin(page, press);
  await logIn(phone);
}

const pictures = () => page.locator('.post-pictures figure:not(:has(figcaption)) img');

/** Begins a topic with a picture. */
async function writeTopic() {
  await open('plaza');
  await button('发布话题').click();
  await dialog().getByLabel('标题').fill('搬家');
  await dialog().getByLabel('正文').fill('今年合适吗？');
  await page.locator('input[type=file]').evaluate(async (chooser: HTMLInputElement) => {
    const canvas = new OffscreenCanvas(40, 30);
    canvas.getContext('2d')!.fillRect(0, 0, 20, 30);
    const chosen = new DataTransfer();
    chosen.items.add(new File([await canvas.convertToBlob()], 'pan.png', { type: 'image/png' }));
    chooser.files = chosen.files;
    chooser.dispatchEvent(new Event('change', { bubbles: true }));
  });
  await pictures().waitFor();
}

test('a half-written topic comes back after a restart, with its pictures', async () => {
  await writeTopic();
  // What was entered less than a quarter of a second before the end may be lost.
  const kept = () => page.evaluate(async () => Object.keys(await desk.kept.getAll()).join());
  await expect.poll(kept).toContain('pictures');
  await restart();
  await open('plaza');
  await button('发布话题').click();
  expect(await dialog().getByLabel('标题').inputValue()).toBe('搬家');
  await pictures().waitFor();
  await button('取消').click();
});

test('another account is asked before it publishes the topic and pays for it', async () => {
  await writeTopic();
  await dialog().getByText('我的余额 3000 Vond币').waitFor();
  service.db.exec(`
    insert into coin_move
      (transNo, accountId, purse, transType, amount, tipPart, balanceAfter, remark, createTime)
    select 'gift', id, 'COIN', 'EARN_RECOGNITION', 70, 0, 3070, '', '2026-01-01 08:00:00'
    from account where phone = '${RESEARCHER}'`);
  await signInAgain(button('发布'), RESEARCHER);
  await dialog().getByText('我的余额 3070 Vond币').waitFor();
  await button('发布').click();
  await dialog()
    .getByText('现在登录的是「云山」。要用「云山」的账号发布话题，并支付 500')
    .waitFor();
  await button('取消').last().click();
  expect(await ownTopics()).toEqual([]);

  // The pictures belong to the other account, so the service would leave them out.
  await button('发布').click();
  await button('确定').click();
  await dialog().getByText('图片属于原来的账号，已移除').waitFor();
  await button('发布').click();
  await page.getByText('还没有回答').waitFor();
  expect(await ownTopics()).toEqual(['搬家']);
});

test('the same user finds the form as it was, and the present balance after a refusal', async () => {
  await signIn(page, service, RESEARCHER);
  await open('profile');
  await page.getByRole('tab', { name: /^收益结算/ }).click();
  await button('转入Vond币余额').click();
  const amount = page.getByLabel('输入转入Vond币数量');
  await amount.fill('2000');
  await signInAgain(button('确认转入'), RESEARCHER);
  expect(await amount.inputValue()).toBe('2000');

  // On another computer, the user pays out nearly everything.
  const held = service.hold(operations.pay.transferSettleToBalance);
  await button('确认转入').click();
  await held.arrived;
  service.db.exec(`
    insert into coin_move
      (transNo, accountId, purse, transType, amount, tipPart, balanceAfter, remark, createTime)
    select 'paid', accountId, 'EARNED', 'CONSUME_SETTLE', 500 - sum(amount), -sum(tipPart), 500, '',
      '2026-01-01 08:00:00'
    from coin_move where purse = 'EARNED'
      and accountId = (select id from account where phone = '${RESEARCHER}')`);
  held.release();
  await dialog().getByText('可结算收益不足').waitFor();
  await button('确定').click();
  await dialog().getByText('可转入 500 Vond币').waitFor();
  expect(await amount.inputValue()).toBe('500');
});

test('only the account that has begun an exam can hand it in', async () => {
  await signIn(page, service, ASKER);
  await open('certification');
  await button('报名考试').first().click();
  const handIn = async () => {
    await button('交卷').click();
    await button('确定').click();
  };
  await button('交卷').click();
  await signInAgain(button('确定'), RESEARCHER);
  await handIn();
  await page.getByText(/^这场考试是「研习者8000」开始的/).waitFor();
  await signInAgain(button('确定'), ASKER);
  await handIn();
  await page.getByText('未通过').waitFor();
});

test('a like belongs to the account that gave it', async () => {
  await signIn(page, service, ASKER);
  await open('plaza');
  await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
  const like = button(/^赞 /).first();
  const isPressed = () => like.getAttribute('aria-pressed');
  await like.click();
  await expect.poll(isPressed).toBe('true');
  await signInAgain(like, RESEARCHER);
  expect(await isPressed()).toBe('false');
});

test('a half-written report is only there for the account that has begun it', async () => {
  for (const [phone, text] of [
    [ASKER, ''],
    [RESEARCHER, ''],
    [ASKER, '骂人'],
  ] as const) {
    await signIn(page, service, phone);
    await open('plaza');
    await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
    await page.getByTitle('举报该话题').click();
    const detail = page.getByLabel('补充说明');
    expect(await detail.inputValue()).toBe(text);
    if (phone === ASKER) await detail.fill('骂人');
  }
});

test('what one account has read is gone if the next one can not read it', async () => {
  await signIn(page, service, ASKER);
  await open('plaza');
  await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
  const like = button(/^赞 /).first();
  await like.waitFor();
  service.db.exec(
    `update topic set title = '', consultNo = consultNo || 'x' where title like '你第一次觉得%'`,
  );
  await signInAgain(like, RESEARCHER);
  await button('重试').waitFor();
  expect(await like.count()).toBe(0);
});

test('after the login dialog was closed, the messages are not shown behind the next one', async () => {
  await signIn(page, service, RESEARCHER);
  await open('message');
  const tab = page.getByRole('tab', { name: /^系统/ });
  await page.locator('.message-row').first().waitFor();
  service.db.exec('delete from login; delete from session');
  await pressForLogin(page, tab);
  for (const isClosed of [false, true]) {
    if (isClosed) await button('登录').click();
    await dialog().waitFor();
    expect(await tab.count()).toBe(isClosed ? 0 : 1);
    await page.keyboard.press('Escape');
    await page.getByText('请先登录').waitFor();
  }
});

test('if only the service has ended the login, pages offer a new one and then load', async () => {
  await signIn(page, service, RESEARCHER);
  for (const [key, shown] of [
    ['market', '.market-shelf'],
    ['certification', '.certification-mine:has-text("证书号")'],
    ['message', '.message-row'],
    ['profile', '.profile-figures'],
  ] as const) {
    // Also refuses to tell whether the login is still valid, so the user stays signed in here.
    service.behave({ refusal: '未登录，请先登录' });
    await open(key);
    await page.getByRole('alert').getByText('请先登录').waitFor();
    await button('登录').click();
    service.behave({});
    await logIn(RESEARCHER);
    await page.locator(shown).first().waitFor();
  }
});
