/*
 * Drives the running app through its AI study panel, study page and detached boards, and checks
 * drafts, transcripts, stored chats and exported files. The tests share one app and page and run
 * in order: several go on from the conversation, settings or saved person that an earlier one
 * left, so moving or skipping one can break those after it. A typical path opens a chart, fills
 * the input, sends the question, waits for the send button and then reads the last message. State
 * with no visible text is read through `desk` or the app's actions inside the page.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { service as declared } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { signIn } from '../harness';
import { appOf } from '../harness/appState';
import { folderOfFile } from '../harness/folders';
import { app, page, service, startForFile } from '../harness/forFile';
import { openChart, setSetting } from '../harness/openChart';
import { tells } from '../harness/shortLived';

const folder = folderOfFile();
startForFile({ online: true, begin: () => signIn(page, service) });

/**
 * A string matches any part of a button's name, ignoring case; a pattern with ^ pins the start
 * where a longer name could also match.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name });
const panel = () => page.getByRole('complementary', { name: 'AI 研习' });
const messages = () => page.locator('.study-msg');
const input = () => page.locator('.study-input');
/**
 * The send button serves as the sign that no answer is running; while one runs, 停止 can be waited
 * for instead.
 */
const answered = () => button('发送').waitFor();
const caseName = () => page.locator('.study-bound-name');

/**
 * Filling replaces any draft in the input, and the wait lets callers read the finished answer
 * straight after.
 */
async function ask(question: string) {
  await input().fill(question);
  await page.keyboard.press('Enter');
  await answered();
}
async function openQimen(askTime: string) {
  const state = await appOf(page);
  // The function runs in the page, where the test's variables don't exist, so the time is handed
  // over as an argument.
  await state.evaluate(({ actions }, time) => {
    actions.addQimenTab({ askTime: time });
    actions.setPage('qimen');
  }, askTime);
}

test('AI 解读 on a palace or pillar writes its question into the panel, unsent', async () => {
  const born = { year: 1990, month: 5, day: 17, hour: 8, minute: 30 };
  await setSetting(page, 'study.hover.enabled', '1');
  await openChart(page, { born });
  // This birth falls in lunar month 4, hour 辰. Counting months from 寅 reaches 巳, and four steps
  // back for 辰 give 丑, so this is the palace the question must call 命宫.
  await page.locator('.mp-palace[data-dizhi="丑"]').hover({ position: { x: 8, y: 80 } });
  await button('AI 解读').click();
  await panel().waitFor();
  await expect.poll(() => input().inputValue()).toMatch(/^结合命盘解读「命宫」（.+）$/);
  await expect.poll(() => caseName().textContent()).toContain('张三 · 男 1990-05-17');
  // Read only after the draft has arrived, so a count of zero shows that the click filled the
  // input without sending.
  expect(await messages().count()).toBe(0);

  await openChart(page, { name: '李四', born, shushu: 'char8' });
  // The new chart must start with an empty input. Waiting for that also keeps the old draft, which
  // has the same opening words, from satisfying the match after the next click.
  await expect.poll(() => input().inputValue()).toBe('');
  await page.getByRole('row', { name: /^天干/ }).getByRole('cell').nth(0).hover();
  await button('AI 解读').click();
  await expect.poll(() => input().inputValue()).toMatch(/^结合命盘解读「/);
  await expect.poll(() => caseName().textContent()).toContain('李四');
  // The draft has to survive Escape, because the Enter that follows sends what is still in the
  // input.
  await page.keyboard.press('Escape');
  await input().press('Enter');
  await answered();
  // 08:30 lies in the hour 辰, 07:00 to 09:00, and on a 壬 day that hour has the stem 甲, hence the
  // fourth pillar 甲辰.
  expect(await messages().last().textContent()).toContain('庚午 辛巳 壬午 甲辰');
  await setSetting(page, 'study.hover.enabled', '0');
});

test('a question has the pillars that the chart shows after a change of rule', async () => {
  await openChart(page, { name: '王五', shushu: 'char8' });
  await expect.poll(() => caseName().textContent()).toContain('王五');
  await ask('日主如何？');
  expect(await messages().last().textContent()).toContain('甲子 丙寅 戊辰 壬子');
  // With this on, the late 子 hour counts as the next day: 戊辰 becomes 己巳, and the hour stem, which
  // follows from the day, goes from 壬子 to 甲子.
  await setSetting(page, 'mingpan.bazi.splitzi', 'true');
  // The question takes its pillars from the chart, so the chart must show the new stems before it
  // is asked.
  await page.getByRole('row', { name: /^天干 甲 丙 己 甲/ }).waitFor();
  await ask('日主如何？');
  expect(await messages().last().textContent()).toContain('甲子 丙寅 己巳 甲子');
  await setSetting(page, 'mingpan.bazi.splitzi', 'false');
});

test('selected text becomes a note', async () => {
  // Uses the answer left by the test before, which must contain a table. Three clicks select the
  // whole text of the cell.
  await messages().last().locator('td').first().click({ clickCount: 3 });
  // The click is passed as a callback so that watching for the brief status message can start
  // before it.
  await tells(page, '.selection-tip [role=status]', '已存入笔记', () => button('存入笔记').click());
  const [note] = await page.evaluate(() => desk.kb.listNotes());
  expect(note).toMatchObject({ level: 'self', source: 'studysel', tags: 'AI解读摘录' });
});

test('each qimen tab has its own conversation, which follows the steps of the board', async () => {
  await openQimen('2026-03-01 10:00');
  await button('AI 研习（可注入书籍与技能）').click();
  await expect.poll(() => caseName().textContent()).toContain('2026-03-01');
  await ask('几时能成？');
  // Reads the case stored with the newest study chat. With no chat it gives an empty string, so
  // the check fails on its text and not on a missing object.
  const metaOf = () =>
    page.evaluate(async () => {
      const [chat] = await desk.chatHistory.list(1, 'study');
      return chat?.caseJson ?? '';
    });
  expect(await metaOf()).toContain('起局时刻：2026-03-01 10:00');
  // One step is one double hour, so 10:00 becomes 12:00.
  await button('下一局').click();
  await expect.poll(() => caseName().textContent()).toContain('2026-03-01 12:00');
  // The question and its answer stay, since the conversation belongs to the tab and not to the
  // hour shown.
  expect(await messages().count()).toBe(2);
  // Stepping the board doesn't change the chat's case until the next question.
  expect(await metaOf()).toContain('起局时刻：2026-03-01 10:00');
  await ask('这个时辰呢？');
  expect(await metaOf()).toContain('起局时刻：2026-03-01 12:00');

  await openQimen('2026-03-02 10:00');
  // Nothing was asked in the second tab, so the two messages of the first must not appear here.
  await expect.poll(() => messages().count()).toBe(0);

  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('study'));
  // The study page shows the chat that was asked last, with its stepped hour, and not the newer
  // tab for 2026-03-02.
  await page.locator('.study-case', { hasText: '奇门遁甲 · 起局 2026-03-01 12:00' }).waitFor();
  await button('查看盘面').click();
  await page.locator('.study-pane-facts', { hasText: '起局时刻：2026-03-01 12:00' }).waitFor();
  await button('关闭').click();
});

test('a board can be dragged into its own window, and returns when that closes', async () => {
  await page.evaluate(() =>
    desk.db.addPerson({ name: '王五', gender: 1, bornDate: '1984-02-04 23:30', dateType: 'EN' }),
  );
  // The new conversation is stripped of its case first, so that the board opened below comes from
  // the saved person.
  await button('＋ 新会话').click();
  await page.getByTitle('移除', { exact: true }).click();
  await page.getByLabel('研习类型（术数体系）').selectOption('bazi');
  await button(/从档案库选择/).click();
  await page.locator('.case-line', { hasText: '王五' }).click();
  await button('查看盘面').click();
  await button('缩小').click();
  const launcher = page.locator('.study-launcher');
  await launcher.hover();
  await page.mouse.down();
  // The target lies beyond the right and top edges. The launcher must stop at the edge, with y 0
  // and its full width of 56, so it can still be clicked.
  await page.mouse.move(3000, -50, { steps: 3 });
  await page.mouse.up();
  await expect.poll(() => launcher.boundingBox()).toMatchObject({ y: 0, width: 56 });
  await launcher.click();
  const head = (await page.locator('.study-pane > header').boundingBox())!;
  // The drag runs inside the callback because releasing the mouse opens the window that this call
  // returns. The pointer first moves within the page and then leaves through the top, at y -30,
  // before the release.
  const float = await app.newWindow(async () => {
    await page.mouse.move(head.x + 30, head.y + 10);
    await page.mouse.down();
    await page.mouse.move(head.x - 60, head.y + 40);
    await page.mouse.move(head.x - 60, -30);
    await page.mouse.up();
  });
  await float.locator('.bazi-panel').waitFor();
  await page.locator('.study-pane').waitFor({ state: 'detached' });

  // The same person's other board has a window of its own.
  const system = page.getByLabel('研习类型（术数体系）');
  await system.selectOption('ziwei');
  await button('查看盘面').click();
  const other = await app.newWindow(() => button('弹出').click());
  await other.locator('.mp-palace').first().waitFor();
  // The bazi board is selected again before the ziwei window closes. Its own window is still open,
  // so closing the other must not bring the pane back; only closing `float` does.
  await system.selectOption('bazi');
  await other.close();
  expect(await page.locator('.study-pane').count()).toBe(0);
  await float.close();
  const pane = page.locator('.study-pane');
  await pane.locator('.bazi-panel').waitFor();
  // Looked up inside the pane, so that another 关闭 button on the page can't match.
  await pane.getByRole('button', { name: '关闭' }).click();
});

test('an exported conversation has its drawings in their places, from page and panel', async () => {
  async function exported(): Promise<string> {
    const file = path.join(folder, `${Date.now()}.html`);
    // The answer to the save dialog must be set before the click that opens it.
    app.boxes.answer('saveFile', file);
    await button('导出').click();
    await page.getByRole('menuitem', { name: 'HTML' }).click();
    const confirmed = page.getByText('本次会话中途更换过案例');
    const saved = page.getByText('已导出到');
    // A conversation whose case changed asks for confirmation before it saves, and others save at
    // once. Waiting for either text first makes the instant visibility check below reliable.
    await confirmed.or(saved).waitFor();
    if (await confirmed.isVisible()) await button('确定').click();
    await saved.waitFor();
    await button('确定').click();
    return readFileSync(file, 'utf8');
  }
  // The conversation still has the bazi board from the test before, so the two questions are asked
  // on different boards.
  await ask('第一问');
  await page.getByLabel('研习类型（术数体系）').selectOption('ziwei');
  await ask('第二问');
  const html = await exported();
  const places = ['五行个数', '第二问', '六宫星曜数'].map((text) => html.indexOf(text));
  expect(places[0]).toBeGreaterThan(0);
  // A missing text has index -1 and fails here too: 500, 900, -1 would sort to -1, 500, 900. The
  // check above covers the first place, which sorting alone would miss.
  expect(places).toEqual(places.toSorted((one, other) => one - other));
  expect(html).not.toContain('未能导出');
  expect(html.match(/<img[^>]+src="data:image/g)?.length).toBeGreaterThan(0);

  await openChart(page, { name: '赵六' });
  await ask('第一问');
  const beside = await exported();
  expect(beside).toContain('六宫星曜数');
  expect(beside).toContain('赵六 · 研习');
});

test('an older conversation keeps its person and stepped hour beside another chart', async () => {
  const born = { year: 1990, month: 5, day: 17, hour: 8, minute: 30 };
  const person = { name: '吴八', gender: 1, bornDate: '1990-05-17 08:30', dateType: 'EN' } as const;
  const uid = await page.evaluate(async (one) => (await desk.db.addPerson(one)).uid, person);
  await openChart(page, { name: '吴八', born, uid: uid ?? undefined });
  // This steps one clock hour, from 08:30 to 07:30.
  await button('时↑').click();
  await expect.poll(() => caseName().textContent()).toContain('吴八 · 男 1990-05-17 07:30');
  await ask('是这个时辰吗？');
  // The chart goes back to the birth hour, so 07:30 can later come only from the conversation.
  await button('重置').click();
  await openChart(page, { name: '郑九' });
  await expect.poll(() => caseName().textContent()).toContain('郑九');
  await page.getByTitle('选择历史会话').click();
  await button(/^是这个时辰吗/).click();
  await expect.poll(() => caseName().textContent()).toContain('吴八');
  // These tabs and the hour step below act on the chart of 郑九; the open conversation must keep 吴八
  // and 07:30.
  for (const style of ['三合', '飞星']) await page.getByRole('tab', { name: style }).click();
  await button('时↓').click();
  await ask('再看看');
  expect(await caseName().textContent()).toContain('吴八 · 男 1990-05-17 07:30');
});

test('switching the entry AI 研习 on again opens its panel', async () => {
  await setSetting(page, 'mingpan.rightDock', 'none');
  await setSetting(page, 'mingpan.study.showStudy', '0');
  // The exact name is needed because a longer button name also contains these words.
  const entry = page.locator('.dock-rail').getByRole('button', { name: 'AI 研习', exact: true });
  // The entry must be gone before it is switched on again, or the page might never see it as off.
  await entry.waitFor({ state: 'detached' });
  await setSetting(page, 'mingpan.study.showStudy', '1');
  await panel().waitFor();
});

test('a half-written question returns after a question from the board is sent', async () => {
  const born = { year: 1990, month: 5, day: 17, hour: 8, minute: 30 };
  await setSetting(page, 'study.hover.enabled', '1');
  await openChart(page, { name: '孙七', born });
  await input().fill('写到一半');
  await page.locator('.mp-palace[data-dizhi="丑"]').hover({ position: { x: 8, y: 80 } });
  await button('AI 解读').click();
  await expect.poll(() => input().inputValue()).toContain('结合命盘解读');
  // This goes to whatever has the focus, so it also needs the click on AI 解读 to have left the
  // focus in the input.
  await page.keyboard.press('Enter');
  await messages().first().waitFor();
  await expect.poll(() => input().inputValue()).toBe('写到一半');
});

test('a half-written question stays in its conversation when the page is left', async () => {
  // The answer begun in the test before may still be running.
  await answered();
  await input().fill('那明年呢？');
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('library'));
  // Once the input has left the page, the text found later must have been kept elsewhere.
  await input().waitFor({ state: 'detached' });
  await state.evaluate(({ actions }) => actions.setPage('chart'));
  await expect.poll(() => messages().count()).toBe(2);
  expect(await input().inputValue()).toBe('那明年呢？');
});

test('an answer goes on when its panel is left, and the study page shows it', async () => {
  await answered();
  // Slows only the chat call, so the answer is still running while the test moves between pages.
  service.behave({ only: declared.ai.chat, pauseMs: 100 });
  await input().fill('身宫怎么看？');
  await input().press('Enter');
  await messages().last().getByText('身宫怎么看').waitFor();
  await openChart(page, { name: '周十' });
  await expect.poll(() => messages().count()).toBe(0);
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('study'));
  const answer = page.locator('.study-page .study-msg').last();
  await answer.getByText('身宫怎么看').waitFor();
  // Shows that the answer outlived two changes of page; only then is the delay lifted to let it
  // finish.
  await button('停止').waitFor();
  service.behave({});
  await answered();
  await answer.getByText('看看各种内容的样子。').waitFor();
  expect(await answer.getByText('未完成').count()).toBe(0);
});

test('a long conversation stays at its end, or where the user reads, when the window grows', async () => {
  await page.evaluate(async () => {
    const { id } = await desk.chatHistory.create('study_interpret', '长谈');
    // Repeats run from 5 to 125, so messages have 30 to 750 characters and differ in height. Each
    // save is awaited to keep their order.
    for (let i = 0; i < 120; i++)
      await desk.chatHistory.saveMsg(id, 'assistant', '命宫有紫微。'.repeat(5 + (i % 7) * 20));
  });
  await page.setViewportSize({ width: 1024, height: 700 });
  await openChart(page, { name: '李四' });
  await page.getByTitle('选择历史会话').click();
  await button(/^长谈/).click();
  await expect.poll(() => messages().count()).toBe(120);
  const list = page.locator('.study-transcript');
  /** The first message in view and the distance from the end, after a few frames. */
  const place = () =>
    list.evaluate(async (box) => {
      // Ten frames give layout and any scroll correction time to settle before measuring.
      for (let frame = 0; frame < 10; frame++) await new Promise(requestAnimationFrame);
      const { top } = box.getBoundingClientRect();
      const all = [...box.querySelectorAll('.study-msg')];
      // A message counts as in view once its bottom edge is below the top of the list, even if its
      // start is cut off.
      const first = all.findIndex((message) => message.getBoundingClientRect().bottom > top);
      return { first, toEnd: box.scrollHeight - box.clientHeight - box.scrollTop };
    });
  await page.setViewportSize({ width: 1920, height: 1080 });
  expect((await place()).toEnd).toBeLessThan(24);

  await list.hover();
  await page.mouse.wheel(0, -9000);
  // Makes sure the list has really left its end, so the next resize tests the reading position.
  await expect.poll(async () => (await place()).toEnd).toBeGreaterThan(5000);
  const { first } = await place();
  // Narrower text wraps into more lines and shifts pixel offsets, so the index of the message is
  // compared instead.
  await page.setViewportSize({ width: 1024, height: 700 });
  // The edge of a message may be at the top.
  expect(Math.abs((await place()).first - first)).toBeLessThan(2);
});
