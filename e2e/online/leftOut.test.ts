/*
 * Runs ordinary actions while the service omits the members in SPARE from its replies, and checks
 * that the pages still complete them. The omission is set before each sign-in, so it already
 * covers the replies to that. The first test syncs a new account, the second goes through the
 * pages of an existing one.
 */
import { expect, test } from 'vitest';
import type { PageKey } from '../../renderer/src/app/pageKeys';
import { signIn } from '../harness';
import { appOf } from '../harness/appState';
import { page, service, startForFile } from '../harness/forFile';

/** Pages can do without these members of the replies. */
const SPARE =
  `userId maskPhoneNumber avatarUrl total amount balanceAfter gender certNo isUpvoted transferredAmount
  version fileCount`.split(/\s+/);

startForFile({ online: true });

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const dialog = () => page.getByRole('dialog').last();
const open = async (key: PageKey) =>
  (await appOf(page)).evaluate(({ actions }, next) => actions.setPage(next), key);
/**
 * Asks through `desk`, so the number doesn't depend on what a page displays.
 */
const balance = () => page.evaluate(async () => (await desk.pay.balance()).balance);

test('a new account is synced although the service leaves out what it can', async () => {
  service.behave({ without: SPARE });
  await signIn(page, service);
  await page.evaluate(() =>
    desk.db.addPerson({ name: '张三', gender: 1, bornDate: '1990-06-15 08:30', groupId: null }),
  );
  await open('library');
  // The order matters: the chart uploaded first is the one the download then finds present, hence
  // 0 new and 1 skipped.
  for (const [name, told] of [
    ['上传', '上传成功，共 1 条命盘'],
    ['下拉', '新增 0 条，跳过 1 条'],
  ] as const) {
    await button(name).click();
    await dialog().getByText('是否开启批注云同步').waitFor();
    await dialog().getByRole('button', { name: '取消' }).click();
    await dialog().getByText(told).waitFor();
    await dialog().getByRole('button', { name: '确定' }).click();
  }
});

test('a researcher can like, tip and transfer although the service leaves out what it can', async () => {
  service.behave({ without: SPARE });
  await signIn(page, service, '13900000000');
  await open('plaza');
  await page.locator('.plaza-card', { hasText: '你第一次觉得' }).click();
  const first = page.locator('.response').first();
  // Cuts off the character 赞 and the one after it: "赞 12" gives 12.
  const likes = async () => Number((await first.getByText(/^赞/).textContent())?.slice(2));
  const liked = await likes();
  await first.getByText(/^赞/).click();
  // Checks for a change only, so it holds whether the click adds a like or takes one back.
  await expect.poll(likes).not.toBe(liked);
  const before = await balance();
  await first.getByRole('button', { name: '打赏' }).click();
  await button('10').click();
  await button('打赏 10 Vond币').click();
  await expect.poll(balance).toBe(before - 10);

  // Without a total, the list goes on until a page isn't full.
  await open('message');
  // Index 19 is the twentieth row; bringing it into view makes the list go on.
  await page.locator('.message-row').nth(19).scrollIntoViewIfNeeded();
  await page.getByText(/^共 2\d 条消息$/).waitFor();
  await open('myassets');
  await page.getByText('我的书籍').waitFor();
  await open('certification');
  await page.getByText('我的认证状态：中级研习者').waitFor();

  await open('profile');
  await page.getByRole('tab', { name: /^账户信息/ }).click();
  await page.getByText('话题打赏').first().waitFor();
  await page.getByRole('tab', { name: /^收益结算/ }).click();
  await button('转入Vond币余额').click();
  await page.getByLabel('输入转入Vond币数量').fill('1000');
  await button('确认转入').click();
  // The dialog shows dashes because the reply carries no balance to display.
  await page.getByText('转入余额：-- Vond币').waitFor();
  await button('确定').click();
  await button('申请结算').click();
  // From here on only `verifyNo` is left out, and the countdown must start all the same.
  service.behave({ without: ['verifyNo'] });
  await button('获取验证码').click();
  await page.getByText(/^\d+s后重发$/).waitFor();
});
