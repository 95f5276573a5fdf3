/*
 * Picks persons in the archive, has their charts summarised together, and checks what the summary
 * takes in and what is kept of it. The tests share one app, filled with thirty persons and one
 * note on u_3, so their order matters: the first ends by clearing its selection, and the second
 * begins by going back to page 1. The second test then restarts the app to show that stored
 * summaries outlive it.
 */
import { expect, test } from 'vitest';
import { signIn } from '../harness';
import { page, restart, service, startForFile } from '../harness/forFile';
import { fillArchive, madeUpPerson } from '../harness/archiveData';
import { setSetting } from '../harness/openChart';

startForFile({
  online: true,
  open: () => page.getByTitle('档案库').click(),
  fill: (userData) =>
    fillArchive(
      userData,
      Array.from({ length: 30 }, (_, n) => ({ ...madeUpPerson(n), name: `某${n}` })),
    ),
  async begin() {
    await signIn(page, service);
    await page.evaluate(() => desk.db.saveNote('u_3', '某3事业上升'));
  },
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const toPage = (number: string) => page.getByRole('button', { name: number, exact: true }).click();
const text = () => page.locator('.report-text');
const pick = (name: string) => page.getByLabel(`选中：${name}`, { exact: true });
const summary = () => page.locator('.study-sessions button', { hasText: '多盘总结 · ' });

test('persons are selected on two pages, and a summary takes the first twenty', async () => {
  await page.getByLabel('选中本页').check();
  await toPage('2');
  // The tick stands for the page on view, so it must be off here although the persons of page 1
  // stay selected: 20 from there and 5 from here give the 25 below.
  expect(await page.getByLabel('选中本页').isChecked()).toBe(false);
  for (const name of ['某20', '某21', '某22', '某23', '某24']) await pick(name).check();
  await page.getByText('已选 25 张盘').waitFor();
  await button('总结规律共性（25）').click();
  await page.getByText('参与总结的盘（20）').waitFor();
  expect(await page.locator('.pattern-list li').count()).toBe(20);
  // 25 picked less the limit of 20 leaves 5, and they are the last ones picked, from 某20 on.
  const skipped = await page.locator('.pattern-skipped').textContent();
  expect(skipped).toMatch(/^未纳入 5 张：某20、某21、.+（超过单次上限 20 张）$/);
  // Leaving the dialog must not drop the selection.
  await page.keyboard.press('Escape');
  await page.getByText('已选 25 张盘').waitFor();
  await button('清空选择').click();
});

test('a summary includes notes only when they are ticked, and is stored', async () => {
  await toPage('1');
  for (const name of ['某3', '某4']) await pick(name).check();
  await button('总结规律共性（2）').click();
  // The person is edited after being picked; the summary must use the new birth.
  await page.locator('.pattern-list li', { hasText: '某4' }).waitFor();
  await page.evaluate(() => desk.db.updatePerson('u_4', { bornDate: '2001-02-03 04:05' }));
  await page.locator('.pattern-list li', { hasText: '2001-02-03' }).waitFor();
  await button('开始总结（2 张）').click();
  await text().getByRole('heading', { name: '某4' }).waitFor();
  // The button has this label again once the summary is finished. Without this wait the count
  // below, which doesn't wait, could be taken before a note had time to appear.
  await button('开始总结（2 张）').waitFor();
  expect(await text().getByText('条批注').count()).toBe(0);

  await button(/参考批注/).click();
  await page.locator('.msg-dialog .btn-primary').click();
  await button('开始总结（2 张）').click();
  await text().getByText('你之前记录过 1 条批注').waitFor();
  // If the dialog is closed while the summary is written, the part that has arrived is stored.
  await page.getByRole('dialog').getByRole('button', { name: '关闭' }).click();
  const stored = () => page.evaluate(() => desk.chatHistory.list(null, 'pan_pattern'));
  // One summary that ran to its end and one that was cut short.
  await expect.poll(stored).toHaveLength(2);

  await restart();
  await button('多盘总结历史').click();
  await page.getByText('本机共 2 份').waitFor();
  await summary().first().click();
  await text().getByText('你之前记录过 1 条批注').waitFor();

  // Its charts are told apart from those that the persons have today.
  const remark = page.locator('.pattern-main .report-warning');
  const change = (gender: number) =>
    page.evaluate((sex) => desk.db.updatePerson('u_4', { gender: sex }), gender);
  // The new birth of 某4 was saved before this summary was written, so nothing differs yet.
  expect(await remark.count()).toBe(0);
  await change(1);
  await remark.getByText('当时的盘不同，总结说的是 某4 农历2001-02-03 04:05 · 女').waitFor();
  // Putting the old gender back removes the remark, so it depends on the charts being different
  // and not on a person having been edited.
  await change(0);
  await remark.waitFor({ state: 'detached' });
  await setSetting(page, 'mingpan.sihuaStar.xin', 'JYWC');
  await remark.getByText('此后改过排盘规则').waitFor();

  // A second click on the open summary closes it.
  await summary().first().click();
  await page.getByText('点一条总结查看全文').waitFor();
});
