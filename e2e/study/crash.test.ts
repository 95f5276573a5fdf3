import { expect, test } from 'vitest';
import { signIn, startForTest } from '../harness';
import { appOf } from '../harness/appState';
import { app, page, service, startForFile } from '../harness/forFile';
import { openChart } from '../harness/openChart';

startForFile({ online: true, begin: () => signIn(page, service) });

test('crashed pages return with their tabs, and their AI answers go on and are saved', async () => {
  await openChart(page, { name: '李四' });
  await page.getByRole('tab', { name: '李四' }).click({ button: 'right' });
  const tearOff = page.getByRole('menuitem', { name: '弹出为独立窗口' });
  const float = await app.newWindow(() => tearOff.click());
  service.behave({ pauseMs: 150 });
  await float.getByRole('button', { name: 'AI 解析 / 合盘' }).click();
  await float.getByRole('button', { name: '开始生成' }).click();
  await float.locator('.report-text:visible h2').waitFor();

  await openChart(page, { name: '张三' });
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('study'));
  await page.locator('.study-input').fill('命宫如何？');
  await page.locator('.study-input').press('Enter');
  await page.locator('.study-msg').nth(1).locator('p').first().waitFor();

  // The latest conversation is not the one in which an answer is being written.
  await float.evaluate(() => desk.chatHistory.create('study_interpret', '另一个窗口的会话'));

  const find = await app.crashPages();
  const main = await find();
  const torn = await find('float-window');
  await torn.getByRole('tab', { name: '李四' }).waitFor();
  await Promise.all(
    [main, torn].map((each) => each.getByRole('button', { name: '停止' }).waitFor()),
  );
  service.behave({});
  // Each text ends with these words.
  const end = '看看各种内容的样子。';
  const answer = main.locator('.study-msg').nth(1);
  await answer.getByText(end).waitFor();
  expect(await answer.textContent()).toMatch(/^(AI)?这是演示服务/);
  await torn.locator('.report-text:visible').getByText(end).waitFor();
  await main.getByRole('button', { name: '发送' }).waitFor();

  // The report is stored a moment after its last words are shown.
  const stored = async () => {
    const rows = await main.evaluate(async () => {
      const chats = (await desk.chatHistory.list()).filter(({ msgCount }) => msgCount > 0);
      const messages = await Promise.all(chats.map(({ id }) => desk.chatHistory.load(id)));
      return chats.map(({ scene }, i) => [scene, ...messages[i]!.map(({ content }) => content)]);
    });
    return rows.toSorted(([a], [b]) => String(a).localeCompare(String(b)));
  };
  const whole: unknown = expect.stringMatching(new RegExp(`^这是演示服务[^]*${end}`));
  await expect.poll(stored).toEqual([
    ['fortune_chart', '解析：李四', whole],
    ['study_interpret', '命宫如何？', whole],
  ]);
  await (await appOf(main)).evaluate(({ actions }) => actions.setPage('chart'));
  await main.getByRole('tab', { name: '张三' }).waitFor();
  expect(app.boxes.asked).toEqual([]);
});

test('a page that crashed twice within a minute returns when the application is started again', async () => {
  const again = await startForTest();
  await again.page();
  const crashUntilTold = async () => {
    for (const id of await again.pageProcesses()) process.kill(id, 'SIGKILL');
    return again.boxes.asked.map(({ args }) => args[0]);
  };
  await expect.poll(crashUntilTold).toEqual(['Vondrel · 界面加载失败']);
  await expect.poll(() => again.pageProcesses()).toEqual([]);

  await expect(startForTest({ userData: again.userData })).rejects.toThrow('已经在运行');
  await expect.poll(() => again.pageProcesses()).not.toEqual([]);
  await again.quit();
});
