import { expect, test } from 'vitest';
import { startProvider } from '../harness';
import { appOf } from '../harness/appState';
import { page, startForFile } from '../harness/forFile';
import { openChart, setSetting } from '../harness/openChart';
import { chooseOwnModel } from '../harness/ownModel';

/** 庚午 辛巳 壬午 甲辰; 命宫 at 丑 */
const born = { year: 1990, month: 5, day: 17, hour: 8, minute: 30 };

const provider = await startProvider();
startForFile();

const popup = () => page.locator('.study-float');
const palace = (dizhi: string) => page.locator(`.mp-palace[data-dizhi="${dizhi}"]`);
const studySwitch = () => page.getByRole('button', { name: /^研习 O/ });
const tip = () => page.getByText('盘面研习已开启');

test('研习 is switched by a click and by a key, and explained once', async () => {
  await openChart(page, { born });
  await studySwitch().click();
  await tip().waitFor();
  await page.getByRole('button', { name: '确定' }).click();
  await page.keyboard.press('Control+e');
  await page.getByRole('button', { name: '研习 OFF' }).waitFor();
  await page.keyboard.press('Control+Shift+e');
  await page.keyboard.press('Control+e');
  await page.getByRole('button', { name: '研习 ON' }).waitFor();
  expect(await tip().count()).toBe(0);
  expect(await page.evaluate(() => desk.db.getSetting('study.hover.enabled'))).toBe('1');
});

test('resting on a palace opens its explanation, until the pointer moves away', async () => {
  await palace('丑').hover({ position: { x: 8, y: 80 } });
  await popup().getByText('三方四正：官禄（天梁） · 财帛（空） · 对宫迁移（空）').waitFor();

  // The pop-up stays open while the pointer moves from the palace into it.
  await popup().getByRole('heading', { name: /^命宫/ }).hover();
  // The timers of a page run in order, so a pop-up that was about to close would be gone by then.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 400)));
  expect(await popup().count()).toBe(1);
  await studySwitch().hover();
  await popup().waitFor({ state: 'detached' });

  await page.locator('[data-star="太阳"]').hover();
  await popup().getByText('生年四化：禄').waitFor();
  await page.keyboard.press('Escape');
  expect(await popup().count()).toBe(0);

  // The board still reacts to clicks.
  await palace('丑').click({ position: { x: 8, y: 80 } });
  await page.locator('.mp-palace-selected[data-dizhi="丑"]').waitFor();
});

test('the explanation fits into the smallest window with the largest text', async () => {
  // Moves the pointer away, so that no pop-up is open or about to open.
  await studySwitch().hover();
  await popup().waitFor({ state: 'detached' });
  await setSetting(page, 'app.fontScale', '150');
  await page.setViewportSize({ width: 1024, height: 700 });
  for (const dizhi of ['巳', '申', '亥', '寅']) {
    await palace(dizhi).hover({ position: { x: 8, y: 80 } });
    await popup().waitFor();
    const box = await popup().evaluate((element) => element.getBoundingClientRect().toJSON());
    expect(Math.min(box.left, box.top, 1024 - box.right, 700 - box.bottom)).toBeGreaterThan(9);
    await page.keyboard.press('Escape');
  }
  await setSetting(page, 'app.fontScale', '100');
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('a cell is explained by its own column, and saving its note again keeps remarks', async () => {
  await openChart(page, { shushu: 'char8', born });
  await page.getByRole('button', { name: '18岁 2007' }).click();
  await page.getByRole('button', { name: '25岁 2014' }).click();
  await page.getByRole('row', { name: /^天干/ }).getByRole('cell').nth(5).hover();
  await popup().getByText('同柱：甲午').waitFor();

  const save = async (answer: string) => {
    await popup().getByRole('button', { name: '存笔记' }).click();
    await page.getByText(answer).waitFor();
    await page.getByRole('button', { name: '确定' }).click();
  };
  const notes = () =>
    page.evaluate(async () => {
      const listed = await desk.kb.listEntries({ source: 'studynote' });
      return Promise.all(listed.map(async ({ id }) => (await desk.kb.getEntry(id))!));
    });
  await save('已存入个人笔记');
  const id = (await notes())[0]!.id;
  await page.evaluate((entry) => desk.kb.saveEntry({ id: entry, note: '我的批注' }), id);
  await page.getByRole('row', { name: /^天干/ }).getByRole('cell').nth(5).hover();
  await save('笔记已更新（同盘同元素）');
  expect(await notes()).toMatchObject([
    {
      id: 'note_study_张三_199005170830_solar_male_bazi_流年甲午_gan_甲',
      level: 'self',
      note: '我的批注',
    },
  ]);

  // Saving again asks before it replaces what the user has written, wherever that is.
  const generated = (await notes())[0]!;
  const { title, tags, body } = generated;
  const written = [
    { body: body!.replace('\n', '\n甲午年换了工作\n') },
    { title: `${title} 换工作` },
    { tags: `${tags},事业` },
    // A note from before 1.0.0 doesn't tell what was generated.
    { body: body!.replace('\n', '\n旧时所记\n'), generated: '' },
  ];
  for (const part of written) {
    await page.evaluate((entry) => desk.kb.saveEntry(entry), { ...generated, ...part });
    await page.getByRole('row', { name: /^天干/ }).getByRole('cell').nth(5).hover();
    await popup().getByRole('button', { name: '存笔记' }).click();
    await page.getByText('这条笔记可能改写过').waitFor();
    await page.getByRole('button', { name: '取消' }).click();
    expect(await notes()).toMatchObject([part]);
  }
  await page.evaluate((entry) => desk.kb.saveEntry(entry), { ...generated, generated: '' });
  await page.getByRole('row', { name: /^天干/ }).getByRole('cell').nth(5).hover();
  await save('笔记已更新（同盘同元素）');
});

test('switching tabs closes the explanation', async () => {
  await page.locator('.rel-label').first().hover();
  await popup().waitFor();
  const state = await appOf(page);
  await state.evaluate(({ actions, store }) => actions.setActiveTabId(store.get().tabs[0]!.id));
  await page.locator('.mp-board').waitFor();
  expect(await popup().count()).toBe(0);
});

test('a question about such a note has its facts, but not the birth', async () => {
  await chooseOwnModel(page, provider.baseUrl);
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('kb'));
  await page.getByText('我的笔记').first().click();
  await page.getByRole('option').first().click();
  const text = page.getByRole('textbox').filter({ hasText: '【事实】' });
  const body = await text.inputValue();
  expect(body).toContain('生辰：男 公历 1990-05-17');
  // The user has put two notes together, and the second ends with its facts.
  await text.fill(`${body}\n${body.split('\n\n')[0]}`);
  await page.getByRole('button', { name: '保存', exact: true }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await page.getByRole('button', { name: 'AI 讲解' }).click();
  await page.locator('.study-input').press('Enter');
  await expect.poll(() => JSON.stringify(provider.received)).toContain('【事实】');
  expect(JSON.stringify(provider.received)).not.toContain('1990');
});
