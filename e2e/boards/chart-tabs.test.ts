/*
 * Works the strip of chart tabs in the app with mouse and keyboard, then checks the order of the
 * tabs, the selected one, the 存 marks and the records in the database. The charts are closed and
 * four unsaved ones opened before each test, so a test starts from 甲一, 乙二, 丙三, 丁四 with the last
 * one active. `beside` turns a tab into a pointer position for the drag helpers, while `names` and
 * `active` read the outcome from the page. Tests that move a tab into its own window get that
 * window from `app.newWindow`, which is given the action that opens it.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { drag, dragTabBack } from '../harness/drag';
import type { Point } from '../harness/drag';
import { app, page as main, startForFile } from '../harness/forFile';
import { closeCharts, openChart } from '../harness/openChart';
import { tells } from '../harness/shortLived';

startForFile();
beforeEach(async () => {
  await closeCharts(main);
  for (const name of ['甲一', '乙二', '丙三', '丁四']) await openChart(main, { name });
});

/**
 * A name given as a string also matches a longer accessible name that contains it, so 乙二 finds 乙二
 * 八字 too. While both are open on one page, the 八字 chart needs its longer name.
 */
const tab = (name: string, page = main) => page.getByRole('tab', { name });
/**
 * The text of a tab has one character before the name, and `slice(1, 3)` takes the two after it.
 * Names whose order is compared must therefore be two characters long.
 */
const names = () =>
  main
    .locator('[data-tab]')
    .evaluateAll((tabs) => tabs.map((each) => each.textContent?.slice(1, 3)));
const active = () => main.locator('[data-tab][aria-selected=true] .tab-name').textContent();

/** A point near the middle of a tab: left of it for −1, right of it for 1. */
async function beside(name: string, side: number): Promise<Point> {
  const box = (await tab(name).boundingBox())!;
  // Ten pixels are enough, because the middle of a tab decides on which side of it a dragged tab
  // lands. A side of 0 gives the middle itself, for taking hold of a tab.
  return { x: box.x + box.width / 2 + side * 10, y: box.y + box.height / 2 };
}

/** The charts of these tests are in no archive, so closing one asks first. */
async function agreeToLose(...lost: string[]): Promise<void> {
  const question = main.getByRole('dialog').filter({ hasText: '还没有保存' });
  // Without names the loop does nothing and the question is simply confirmed, as after Delete in
  // the keyboard test.
  for (const name of lost) await question.getByText(name).waitFor();
  await question.getByRole('button', { name: '确定' }).click();
}

test('a dragged tab lands at the boundary under the pointer', async () => {
  // Released right of the middle of 丙三, 甲一 goes to the boundary behind it. The next drag ends left
  // of the middle of 乙二, so 丁四 lands before it and becomes the first.
  await drag(main, await beside('甲一', 0), await beside('丙三', 1));
  await expect.poll(names).toEqual(['乙二', '丙三', '甲一', '丁四']);
  await drag(main, await beside('丁四', 0), await beside('乙二', -1));
  await expect.poll(names).toEqual(['丁四', '乙二', '丙三', '甲一']);
  // Dragging a tab back or pressing Escape moves nothing, and does not count as a click.
  await drag(main, await beside('丙三', 0), await beside('甲一', 1), await beside('丙三', 0));
  const from = await beside('乙二', 0);
  await main.mouse.move(from.x, from.y);
  await main.mouse.down();
  // The button must still be down when Escape is pressed. Otherwise the tab would already have
  // been dropped 300 pixels further right.
  await main.mouse.move(from.x + 300, from.y, { steps: 4 });
  await main.keyboard.press('Escape');
  await main.mouse.up();
  expect(await names()).toEqual(['丁四', '乙二', '丙三', '甲一']);
});

test('tabs can be selected and closed with the keyboard', async () => {
  await tab('丁四').focus();
  // ArrowRight on the last tab wraps round to 甲一. Delete on 丁四, which has nothing to its right,
  // selects 丙三 on its left; Delete on 甲一 selects 乙二, which moves into its place.
  for (const [key, expected] of [
    ['ArrowLeft', '丙三'],
    ['ArrowRight', '丁四'],
    ['ArrowRight', '甲一'],
    ['ArrowRight', '乙二'],
    ['End', '丁四'],
    ['Delete', '丙三'],
    ['Home', '甲一'],
    ['Delete', '乙二'],
  ] as const) {
    await main.keyboard.press(key);
    // The next key goes to whatever has the focus, so the loop also needs the focus to be back on
    // a tab once the question is answered.
    if (key === 'Delete') await agreeToLose();
    await expect.poll(active).toBe(expected);
  }
  expect(await names()).toEqual(['乙二', '丙三']);
});

test('the strip marks the side on which more tabs are hidden', async () => {
  const more = (side: string) => main.getByRole('button', { name: `${side}边还有标签` });
  expect(await more('右').count()).toBe(0);
  for (let n = 0; n < 12; n++) await openChart(main, { name: `名字很长很长的第${n}个人` });
  // A newly opened chart is scrolled into view at the right end, so the hidden tabs are on the
  // left. A click on that mark scrolls back and hides some on the right instead.
  await more('左').waitFor();
  expect(await more('右').count()).toBe(0);
  await more('左').click();
  await more('右').waitFor();
});

test('among many tabs, the mark of a stepped hour leaves the names their room', async () => {
  const state = await appOf(main);
  for (let n = 0; n < 12; n++) {
    await openChart(main, { name: `第${n}` });
    // The step acts on the active chart, which is the one just opened, so each of the twelve gets
    // its mark.
    await state.evaluate(({ actions }) => actions.adjustActiveHour(1));
  }
  await tab('第11').waitFor();
  // A name whose content is wider than its box is shown cut off.
  const cut = await main
    .locator('.tab-name')
    .evaluateAll((all) => all.filter((name) => name.scrollWidth > name.clientWidth).length);
  expect(cut).toBe(0);
});

test('the menu of a tab closes the tabs on one side, or all', async () => {
  const pick = async (name: string, item: string) => {
    await tab(name).click({ button: 'right' });
    await main.getByRole('menuitem', { name: item }).click();
  };
  await pick('丙三', '关闭右侧');
  await agreeToLose('丁四');
  await expect.poll(names).toEqual(['甲一', '乙二', '丙三']);
  await pick('乙二', '关闭左侧');
  await agreeToLose('甲一');
  await expect.poll(names).toEqual(['乙二', '丙三']);
  await tab('丙三').getByRole('button', { name: '关闭' }).click();
  await agreeToLose('丙三');
  await tab('乙二').click({ button: 'right' });
  // 乙二 is the last tab left, so there is nothing on its right to close. The menu has to be closed
  // again before the strip is used further.
  expect(await main.getByRole('menuitem', { name: '关闭右侧' }).isDisabled()).toBe(true);
  await main.keyboard.press('Escape');
  // 八字 leads back to 紫微, so only closing both would lose the birth.
  await openChart(main, { name: '乙二', shushu: 'char8' });
  // No question is answered here, since the other chart of 乙二 is still open. 全部关闭 then takes that
  // one too and does ask.
  await tab('乙二 八字').getByRole('button', { name: '关闭' }).click();
  await pick('乙二', '全部关闭');
  await agreeToLose('乙二');
  await main.getByText('工作区暂无命盘').waitFor();
});

test('an unsaved chart is saved from its tab', async () => {
  const mark = tab('乙二').getByRole('button', { name: '存' });
  // 已存 is on the tab only for a while, so the click is handed to `tells` instead of being made
  // before the text is looked for.
  await tells(main, '[data-save]', '已存', () => mark.click());
  await mark.waitFor({ state: 'detached' });
  // Saving from a tab does not select it.
  expect(await active()).toBe('丁四');
  // The archive has its pillars and palaces at once, although its board is not on screen.
  const saved = () =>
    main.evaluate(async () => {
      const [persons, stats] = await Promise.all([
        desk.db.listPersons(),
        desk.db.listPersonStats(),
      ]);
      return [
        ...persons.map(({ name, bornDate, bazi }) => [name, bornDate, bazi]),
        ...stats.map(({ mingDizhi, ziweiDizhi }) => [mingDizhi, ziweiDizhi]),
      ];
    });
  // The birth at 23:30 falls in the 子 hour that runs across midnight. The day pillar stays 戊辰 and
  // does not move on to 己巳, and the hour 壬子 follows from the stem 戊. A change to the rule for late
  // hours would show here.
  await expect.poll(saved).toEqual([
    ['乙二', '1984-02-04 23:30', '甲子丙寅戊辰壬子'],
    ['寅', '辰'],
  ]);
});

test('a double click on × closes a tab and does not save the next one in its place', async () => {
  const count = () => main.evaluate(async () => (await desk.db.listPersons()).length);
  // Once 甲一 is saved, its × closes it without a question that would catch the second click.
  await tab('甲一').getByRole('button', { name: '存' }).click();
  await tab('甲一').getByText('已存').waitFor();
  await tab('甲一').getByText('已存').waitFor({ state: 'detached' });
  const before = await count();
  const saveOfNext = (await tab('乙二').locator('.tab-save').boundingBox())!;
  // When 甲一 goes, 乙二 moves left by the distance between their left edges. With tabs at 0 and 100
  // and the 存 of 乙二 at 170, the pointer is at 73: on the × of 甲一 for the first click, on that 存
  // for the second.
  const way = (await tab('乙二').boundingBox())!.x - (await tab('甲一').boundingBox())!.x;
  await main.mouse.dblclick(saveOfNext.x - way + 3, saveOfNext.y + 9, { delay: 50 });
  await expect.poll(names).toEqual(['乙二', '丙三', '丁四']);
  // An exact match is needed because 已存 contains 存.
  expect(await tab('乙二').getByText('存', { exact: true }).count()).toBe(1);
  expect(await count()).toBe(before);
});

test('a tab dragged off the strip becomes a window, and goes back between two tabs', async () => {
  const start = await beside('乙二', 0);
  const below = { ...start, y: start.y + 200 };
  // The tab becomes a window even if the pointer returns to the strip.
  const float = await app.newWindow(() => drag(main, start, below, start));
  await expect.poll(names).toEqual(['甲一', '丙三', '丁四']);
  await float.locator('.mp-board').waitFor();
  expect(await float.locator('.chart-top, .statusbar').count()).toBe(0);
  await float.getByRole('tab', { name: '三合' }).click();

  await dragTabBack(float, main, await beside('丁四', -1));
  await expect.poll(names).toEqual(['甲一', '丙三', '乙二', '丁四']);
  expect(await active()).toBe('乙二');
  // The chart keeps the style that was chosen in the floating window.
  await expect.poll(() => main.locator('.mp-sanhe').count()).toBe(12);
});

test('a window that closes gives its unsaved chart back and leaves no mark on the strip', async () => {
  const start = await beside('乙二', 0);
  const float = await app.newWindow(() => drag(main, start, { ...start, y: start.y + 200 }));
  const mark = main.locator('.tabbar-mark');
  // The main window shows its mark as if the floating window were held over the strip. Closing
  // that window must clear the mark, and 乙二 returns at the end, not to its old second place.
  await float.evaluate(() => desk.window.mergeHover(200));
  await mark.waitFor();
  await float.close();
  await mark.waitFor({ state: 'detached' });
  await expect.poll(names).toEqual(['甲一', '丙三', '丁四', '乙二']);
});

test('a tab on its way into a window of its own can no longer be saved here', async () => {
  const count = () => main.evaluate(async () => (await desk.db.listPersons()).length);
  const before = await count();
  const save = (await tab('丁四').locator('.tab-save').boundingBox())!;
  const start = await beside('丁四', 0);
  const float = await app.newWindow(async () => {
    await drag(main, start, { ...start, y: start.y + 200 });
    // This click lands where 存 was before the drag, while the new window is still being opened. 丁四
    // is the last tab, so no other tab moves under the pointer.
    await main.mouse.click(save.x + 9, save.y + 9);
  });
  await tab('丁四', float).getByRole('button', { name: '存' }).waitFor();
  await expect.poll(names).toEqual(['甲一', '乙二', '丙三']);
  expect(await count()).toBe(before);
  await float.close();
});

test('存 in one window also marks the chart of this person in another one as saved', async () => {
  await openChart(main, { name: '乙二', shushu: 'char8' });
  const start = await beside('乙二 八字', 0);
  const float = await app.newWindow(() => drag(main, start, { ...start, y: start.y + 200 }));
  const markOf = (page: Page) => tab('乙二', page).getByRole('button', { name: '存' });
  await markOf(float).waitFor();
  await tab('乙二').click();
  // The stepped hour is saved, and the other window must show it.
  await main.getByRole('button', { name: '时↑' }).click();
  await markOf(main).click();
  await markOf(float).waitFor({ state: 'detached' });
  await float.getByRole('rowheader', { name: '天干' }).waitFor();
  const born = await (
    await appOf(float)
  ).evaluate(({ store }) => {
    // The record and the chart in the floating window are read together. `slice(11)` drops the
    // date, so a birth stepped from 23:30 to 22:30 must give 22:30 in the database and the hour 22
    // in the store.
    const { uid = '', person } = store.get().activeTab!;
    return desk.db.getPerson(uid).then((row) => [row?.bornDate.slice(11), person.hour]);
  });
  expect(born).toEqual(['22:30', 22]);
  await float.close();
});

test('a tab stays where it is if its window cannot be opened', async () => {
  const state = await appOf(main);
  const id = await state.evaluate(({ store }) => store.get().activeTabId);
  const float = await app.newWindow(() =>
    main.evaluate((tabId) => {
      const tab = { id: tabId, name: '丁四', person: { name: '丁四' } };
      const payload = { type: 'chart' as const, uid: tabId, title: '丁四', tab };
      return desk.window.createFloat({ floatId: `chart-tab-${tabId}`, payload });
    }, id),
  );
  await tab('丁四').click({ button: 'right' });
  await main.getByRole('menuitem', { name: '弹出为独立窗口' }).click();
  await main.getByText('弹出失败：').waitFor();
  await main.getByRole('button', { name: '确定' }).click();
  expect(await names()).toContain('丁四');
  await float.close();
});

test('a chart that cannot be drawn keeps its tab and can be tried again', async () => {
  const start = await beside('乙二', 0);
  const float = await app.newWindow(() => drag(main, start, { ...start, y: start.y + 200 }));
  await float.locator('.mp-board').waitFor();
  const state = await appOf(float);
  await state.evaluate(({ store }) => {
    const settings = {
      // A getter throws at the moment the setting is read, so the error arises while the board is
      // being drawn and not when the store is changed.
      get 'mingpan.zishi'(): string {
        throw new Error('盘面画不出来');
      },
    };
    store.set({ settings });
  });
  await float.getByText('这张盘的内容有误').waitFor();
  // Mending the settings is not expected to bring the board back by itself; 重试 draws it again.
  await state.evaluate(({ store }) => store.set({ settings: {} }));
  await float.getByRole('button', { name: '重试' }).click();
  await float.locator('.mp-board').waitFor();
  expect(await tab('乙二', float).count()).toBe(1);
  await float.close();
});
