/*
 * Follows messages from the sidebar to their topic or dialog and compares the unread badges on the
 * categories with the one in the sidebar. The tests share one application and one account, so
 * counts carry over: 25 messages become 24 after a deletion, and the last test expects exactly one
 * unread message because the test before it marked all as read.
 */
import { expect, test } from 'vitest';
import { signIn } from '../harness';
import { page, service, startForFile } from '../harness/forFile';
import { setSetting } from '../harness/openChart';

startForFile({
  online: true,
  // Sets up the sidebar before the tests, since openCentre and inSidebar look for their button and
  // badge there.
  async begin() {
    await setSetting(page, 'app.sidebarCollapsed', '0');
    await setSetting(page, 'app.communityOpen', '1');
  },
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const openCentre = () =>
  page.getByRole('navigation').getByRole('button', { name: '消息中心' }).click();
/**
 * Matches only the beginning, as a tab's name can also include the number on its badge.
 */
const category = (name: string) => page.getByRole('tab', { name: new RegExp(`^${name}`) });
/** The number of unread messages on a category; `inSidebar` reads the one in the sidebar. */
const unread = async (name: string) =>
  Number((await category(name).locator('.count-badge').allTextContents())[0] ?? 0);
const inSidebar = () =>
  page
    .getByRole('navigation')
    .locator('.count-badge')
    .allTextContents()
    .then(([text]) => Number(text ?? 0));

test('signed out, the sidebar asks for a login and then opens the messages', async () => {
  await openCentre();
  await page.getByLabel('手机号').waitFor();
  expect(await page.getByRole('main', { name: '消息中心' }).count()).toBe(0);
  await page.keyboard.press('Escape');
  await signIn(page, service, '13900000000');
  await openCentre();
  await page.getByText('共 25 条消息').waitFor();
});

test('opening a message marks it as read and lowers the badges once', async () => {
  await signIn(page, service, '13900000000');
  await openCentre();
  // The badges are loaded separately from the messages.
  await expect.poll(() => unread('回复')).toBeGreaterThan(0);
  const [all, replies] = [await unread('全部'), await unread('回复')];
  await category('回复').click();
  // Rows marked as stale still belong to the category shown before, so they are passed over.
  const first = page.locator('.message-rows:not([data-stale]) [data-unread]').first();
  const title = await first.locator('b').textContent();
  await first.locator('.message-open').click();
  await button('← 广场').click();
  // With 5 unread in all and 3 replies, this expects 4 and 2. The tabs must be right at once,
  // while the sidebar may follow a little later.
  expect([await unread('全部'), await unread('回复')]).toEqual([all - 1, replies - 1]);
  await expect.poll(inSidebar).toBe(all - 1);
  // The message is no longer marked as unread, so it is found by its title. Opening it again must
  // not lower the count a second time.
  await page.locator('.message-open', { hasText: title! }).first().click();
  await button('← 广场').click();
  expect(await unread('全部')).toBe(all - 1);
});

test('messages without a topic open in a dialog; all can be deleted or marked read', async () => {
  await openCentre();
  await category('系统').click();
  const row = page.locator('.message-row', { hasText: '证书已颁发' });
  await row.locator('.message-open').click();
  await page.getByRole('dialog').getByText('VDL2-000217').waitFor();
  await page.getByRole('dialog').getByText('关闭').click();
  await row.hover();
  await row.getByRole('button', { name: '删除' }).click();
  await page.getByText('「证书已颁发 恭喜通过').waitFor();
  // The refused deletion must leave the row in place, as it is deleted again below. The first 确定
  // after the refusal closes that message.
  service.behave({ refusal: '服务维护中' });
  await button('确定').click();
  await page.getByText('服务维护中').waitFor();
  service.behave({});
  await button('确定').click();
  await row.getByRole('button', { name: '删除' }).click();
  await button('确定').click();
  await row.waitFor({ state: 'detached' });

  await category('全部').click();
  await page.getByText('共 24 条消息').waitFor();
  await button('全部已读').first().click();
  // Counts marked rows and badges together, so both must be gone.
  await expect.poll(() => page.locator('[data-unread], .count-badge').count()).toBe(0);
});

test('a new message appears without a reload', async () => {
  await openCentre();
  // The page and the poll have asked before the message arrives.
  await page.locator('.message-open').first().waitFor();
  await page.evaluate(() => desk.message.unread());
  // Written straight into the database, so the application isn't told and has to find the message
  // by asking. The distant date makes it the newest one.
  service.db
    .prepare(
      `insert into notification (accountId, msgType, msgTypeDesc, title, content, refType, refId,
         extrasJson, createTime)
       select id, 4, '系统通知', '明早维护', '', '', '', '', '2099-01-01T00:00:00'
       from account where phone = '13900000000'`,
    )
    .run();
  // Marking a message as read also loads the unread count, which else happens once a minute.
  await page.evaluate(() => desk.message.markRead(0));
  await page.locator('.message-row[data-unread]', { hasText: '明早维护' }).waitFor();
  await expect.poll(async () => [await unread('系统'), await inSidebar()]).toEqual([1, 1]);
});
