import { readFileSync } from 'node:fs';
import path from 'node:path';
import { buildLiuYaoChart } from '@vondrel/liuyao';
import { expect, test } from 'vitest';
import { startProvider } from '../harness';
import { appOf } from '../harness/appState';
import { app, page, restart, startForFile } from '../harness/forFile';
import { closeCharts, openChart, setSetting } from '../harness/openChart';
import { chooseOwnModel } from '../harness/ownModel';

const provider = await startProvider();
startForFile({
  async begin() {
    await chooseOwnModel(page, provider.baseUrl);
    for (const dock of ['mingpan.rightDock', 'liuyao.dock', 'qimen.dock'] as const)
      await setSetting(page, dock, 'study');
  },
});

const input = () => page.locator('.study-input');
const messages = () => page.locator('.study-msg');
const caseName = () => page.locator('.study-bound-name');
const openPanel = (name: RegExp) =>
  page.locator('.dock-rail').getByRole('button', { name, pressed: false }).click();
const showTab = (name: string) =>
  page.getByRole('tablist', { name: '已打开的盘' }).getByRole('tab', { name }).click();
const sent = () => JSON.stringify(provider.received.at(-1)?.body);

async function ask(question: string) {
  const before = provider.received.length;
  await input().fill(question);
  await input().press('Enter');
  await expect.poll(() => provider.received.length).toBeGreaterThan(before);
}
const answered = () => page.getByRole('button', { name: '发送' }).waitFor();

async function openHistory(title: string) {
  await page.getByTitle('选择历史会话').click();
  await page.locator('.study-history-list').getByRole('button', { name: title }).first().click();
}

async function openCast(kind: 'liuyao' | 'qimen', question: string, askTime: string) {
  const chart = buildLiuYaoChart({ askTime, method: 'TIME', question, category: '' });
  const state = await appOf(page);
  await state.evaluate(
    ({ actions }, cast) => {
      if (cast.kind === 'qimen') actions.addQimenTab(cast);
      else actions.addLiuYaoTab(cast);
      actions.setPage(cast.kind);
    },
    { kind, question, askTime, chart },
  );
}

/** Opens a board about each of the two. The second one is shown. */
const open = {
  紫微: async (one: string, other: string) => {
    await openChart(page, { name: one, born: { year: 1961 } });
    await openChart(page, { name: other });
  },
  六爻: async (one: string, other: string) => {
    await openCast('liuyao', one, '2026-03-05 10:00');
    await openCast('liuyao', other, '2026-03-01 10:00');
  },
  奇门: async (one: string, other: string) => {
    await openCast('qimen', one, '2026-03-05 10:00');
    await openCast('qimen', other, '2026-03-01 10:00');
  },
};

/** The panel has a new conversation about this case. */
async function isNew(name: string) {
  const shown = async () => [
    await caseName().textContent(),
    await messages().count(),
    await input().inputValue(),
  ];
  // A chat with a half-written question is read first, because it may be about this board.
  await expect.poll(shown).toEqual([expect.stringContaining(name), 0, '']);
}

test.each(['紫微', '六爻', '奇门'] as const)(
  'beside each %s board, the AI speaks of that board only',
  async (kind) => {
    await open[kind]('李四', '张三');
    await isNew('张三');
    await ask('张三好吗');
    await answered();

    // The next question is begun under a running answer.
    provider.behave({ silent: true });
    await ask('张三几时好');
    await input().fill('张三还');
    await showTab('李四');
    await isNew('李四');
    provider.behave();
    await ask('李四好吗');
    expect(sent()).toContain('李四');
    expect(sent()).not.toContain('张三');
    await answered();
    await showTab('张三');
    await expect.poll(() => messages().count()).toBe(4);
    expect(await input().inputValue()).toBe('张三还');

    // The tab changes while another panel is open, and the application is started again.
    await openPanel(/^帮助/);
    await showTab('李四');
    await restart();
    await openPanel(/^AI 研习/);
    await isNew('李四');
    await showTab('张三');
    await expect.poll(() => messages().count()).toBeGreaterThan(2);
    expect(await input().inputValue()).toBe('张三还');
    await ask('张三还好吗');
    expect(sent()).toContain('张三');
    expect(sent()).not.toContain('李四');
    await answered();
  },
);

test.each([
  ['紫微', 'mingpan.zishi', 'currentDay', 'nextDay'],
  ['奇门', 'qimen.zhuanpan.centerGong', 'gen8', 'kun2'],
] as const)(
  'an answer about a %s board that other rules have changed is told apart',
  async (kind, key, other, usual) => {
    const apply = async (value: string) => {
      await setSetting(page, key, value);
      if (kind === '奇门') await page.getByRole('button', { name: /^应用设置（/ }).click();
    };
    const marks = () => page.locator('.study-transcript').getByText('当时的排盘规则不同').count();
    await open[kind]('褚十', '卫十一');
    await isNew('卫十一');
    await ask('卫十一好吗');
    await answered();
    expect(await marks()).toBe(0);

    await apply(other);
    await expect.poll(marks).toBeGreaterThan(0);
    await ask('那财运呢');
    expect(sent()).toMatch(/（已引用案例：[^）]+（当时的排盘规则不同））\\n卫十一好吗/);
    expect(sent()).toMatch(/（已引用案例：[^（）]+）\\n那财运呢/);
    await answered();
    await apply(usual);
    await ask('现在呢');
    expect(sent()).toMatch(/（当时的排盘规则不同））\\n那财运呢/);
    expect(sent()).not.toMatch(/（当时的排盘规则不同））\\n卫十一好吗/);
    await answered();
  },
);

test('a half-written question stays in its conversation when another is chosen from the list', async () => {
  await openCast('qimen', '周九', '2026-03-08 10:00');
  await isNew('周九');
  await ask('周九好吗');
  await answered();
  await open.奇门('赵六', '王五');
  await isNew('王五');
  await ask('王五好吗');
  await answered();
  await input().fill('王五还');
  await openHistory('周九好吗');
  await expect.poll(() => caseName().textContent()).toContain('周九');
  expect(await input().inputValue()).toBe('');
  await input().fill('周九还');

  // Each visit to a tab begins with a conversation about its own board.
  await showTab('赵六');
  await isNew('赵六');
  await showTab('王五');
  await isNew('王五');
  await openHistory('周九好吗');
  await expect.poll(() => input().inputValue()).toBe('周九还');
  await openHistory('王五好吗');
  await expect.poll(() => input().inputValue()).toBe('王五还');
});

test('a question that is begun beside a stepped board is about the hour on the board', async () => {
  await open.奇门('钱八', '孙七');
  await isNew('孙七');
  await ask('孙七好吗');
  await answered();
  await page.getByRole('button', { name: '下一局' }).click();
  await input().fill('孙七还');
  await showTab('钱八');
  await isNew('钱八');
  await showTab('孙七');
  await expect.poll(() => messages().count()).toBe(2);
  expect(await caseName().textContent()).toContain('2026-03-01 12:00');
  await ask('孙七还好吗');
  expect(sent()).toContain('起局时刻：2026-03-01 12:00');
  // Now that the conversation speaks of two hours, each message names its own.
  await messages().first().getByText('已引用案例：孙七 2026-03-01 10:00').waitFor();
  await messages().last().getByText('已引用案例：孙七 2026-03-01 12:00').waitFor();
});

test('a question from the board leaves half-written ones in their conversations', async () => {
  await setSetting(page, 'study.hover.enabled', '1');
  await openChart(page, { name: '郑一' });
  await isNew('郑一');
  await ask('郑一好吗');
  await answered();
  await openChart(page, { name: '冯二', born: { year: 1961 } });
  await isNew('冯二');
  await input().fill('冯二还');
  await openHistory('郑一好吗');
  await expect.poll(() => caseName().textContent()).toContain('郑一');
  await input().fill('郑一还');
  const askAboutPalace = async () => {
    await page.locator('.mp-palace[data-dizhi="丑"]').hover({ position: { x: 8, y: 80 } });
    await page.getByRole('button', { name: 'AI 解读' }).click();
    await expect.poll(() => input().inputValue()).toContain('结合命盘解读');
  };
  await askAboutPalace();
  await input().press('End');
  await page.keyboard.type('，细说');
  await showTab('郑一');
  await isNew('郑一');
  await showTab('冯二');
  await expect.poll(() => input().inputValue()).toMatch(/^结合命盘解读.*，细说$/);
  await expect.poll(() => caseName().textContent()).toContain('冯二');
  await askAboutPalace();
  await input().press('Enter');
  // An earlier question about the same client comes back.
  await expect.poll(() => input().inputValue()).toMatch(/^结合命盘解读.*，细说$/);
  await answered();
  await input().press('Enter');
  await expect.poll(() => input().inputValue()).toBe('');
  await answered();
  expect(sent()).not.toContain('郑一');
  await page.getByTitle('新建会话').click();
  await expect.poll(() => input().inputValue()).toBe('冯二还');
  await openHistory('郑一好吗');
  await expect.poll(() => input().inputValue()).toBe('郑一还');
  await setSetting(page, 'study.hover.enabled', '0');
});

test('a half-written question is there again when its board is saved, closed and opened again', async () => {
  await openChart(page, { name: '褚三' });
  await isNew('褚三');
  await input().fill('褚三还');
  await page.getByRole('tab', { name: '褚三' }).getByRole('button', { name: '存' }).click();
  const person = () =>
    page.evaluate(async () => (await desk.db.listPersons()).find(({ name }) => name === '褚三'));
  await expect.poll(person).toBeDefined();
  expect(await input().inputValue()).toBe('褚三还');
  await page.keyboard.press('End');
  await closeCharts(page);
  const { uid } = (await person())!;
  await openChart(page, { name: '褚三', uid, shushu: 'char8' });
  await isNew('褚三');
  await openChart(page, { name: '褚三', uid });
  await expect.poll(() => input().inputValue()).toBe('褚三还');
});

test('questions that the previous version kept beside tabs and on the page are found', async () => {
  await ask('褚三好吗');
  await answered();
  const tabId = await (await appOf(page)).evaluate(({ store }) => store.get().activeTabId);
  await page.evaluate(async (id) => {
    const [chat] = await desk.chatHistory.list(1);
    const drafts = {
      [`question:${id}`]: '旧问',
      [`question:${id}:chat`]: { ...chat, isOfBoard: true },
      question: '页上的旧问',
    };
    for (const [key, draft] of Object.entries(drafts))
      await desk.kept.keep(`draft:${key}`, JSON.stringify(draft));
  }, tabId);
  await page.reload();
  await expect.poll(() => messages().count()).toBe(2);
  expect(await input().inputValue()).toBe('旧问');
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('study'));
  await expect.poll(() => input().inputValue()).toBe('页上的旧问');
});

test('an answer names its birth once that is corrected, on the screen and in the document', async () => {
  const uid = await page.evaluate(
    async () =>
      (await desk.db.addPerson({ name: '陈四', gender: 1, bornDate: '1990-05-17 05:10' })).uid,
  );
  const correct = (bornDate: string) =>
    page.evaluate((change) => desk.db.updatePerson(...change), [uid, { bornDate }] as const);
  const named = () => page.locator('.study-msg-meta').allTextContents();
  await openChart(page, {
    name: '陈四',
    uid,
    born: { year: 1990, month: 5, day: 17, hour: 5, minute: 10 },
  });
  await isNew('陈四');
  await ask('陈四好吗');
  await answered();
  // A 紫微 board stays the same within a double hour.
  await correct('1990-05-17 06:40');
  await page.getByText('1990-05-17 06:40').first().waitFor();
  expect(await named()).toEqual([]);
  await correct('1990-05-17 07:10');
  const former = '已引用案例：陈四 1990-05-17 05:10 · 男 · 紫微斗数（当时的盘不同）';
  await expect.poll(named).toEqual([former, former]);

  await page.getByTitle('新建会话').click();
  await openHistory('陈四好吗');
  await expect.poll(named).toEqual([former, former]);
  const file = path.join(app.userData, 'corrected.html');
  app.boxes.answer('saveFile', file);
  await page.getByRole('button', { name: '导出' }).click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  for (const text of ['会话里有内容说的是另一张盘', '已导出到']) {
    await page.getByText(text).waitFor();
    await page.getByRole('button', { name: '确定' }).click();
  }
  const document = readFileSync(file, 'utf8').replaceAll(/<[^>]+>/g, '');
  expect(document.split(former)).toHaveLength(3);
  await correct('1990-05-17 05:10');
  await expect.poll(named).toEqual([]);
});

test('while 隐藏中宫 is on, a document tells the charts of its messages apart without names', async () => {
  await openChart(page, { name: '张三' });
  await isNew('张三');
  await ask('身体如何');
  await answered();
  await page.getByRole('button', { name: '时↓' }).click();
  await ask('换一个时辰呢');
  await answered();
  await page.getByRole('button', { name: '隐藏中宫' }).click();

  const file = path.join(app.userData, 'chat.html');
  app.boxes.answer('saveFile', file);
  await page.getByRole('button', { name: '导出' }).click();
  await page.getByRole('menuitem', { name: 'HTML' }).click();
  for (const text of ['继续导出', '已导出到']) {
    await page.getByText(text).waitFor();
    await page.getByRole('button', { name: '确定' }).click();
  }
  const document = readFileSync(file, 'utf8').replaceAll(/(?<=base64,)[^"]+/g, '');
  const cases = document.match(/(?<=已引用案例：)[^<]+/g);
  const former = '案例 1（当时的盘不同）';
  expect(cases).toEqual([former, former, '案例 2', '案例 2']);
  expect(document).not.toMatch(/张三|1984/);
  await page.getByRole('button', { name: '显示中宫' }).click();
});

test('an exported conversation never shows the board of another hour', async () => {
  const uid = await page.evaluate(
    async () =>
      (await desk.db.addPerson({ name: '李四', gender: 1, bornDate: '1984-02-04 23:30' })).uid,
  );
  await openChart(page, { name: '李四', uid });
  await page.getByRole('button', { name: '时↓' }).click();
  await ask('身体如何');
  await answered();
  await page.getByRole('button', { name: '导出' }).click();
  const format = await page.getByRole('menuitem', { name: 'HTML' }).elementHandle();
  await (
    await appOf(page)
  ).evaluate(async ({ actions }, item) => {
    (item as HTMLElement).click();
    await new Promise((done) => setTimeout(done));
    actions.adjustActiveHour(2);
  }, format);
  await page.getByText('截图时盘面换成了另一张').waitFor();
});
