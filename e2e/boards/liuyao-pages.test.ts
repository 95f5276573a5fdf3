import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { letReadClipboard } from '../harness/clipboard';
import { dragTabBack } from '../harness/drag';
import { app, page, restart, startForFile } from '../harness/forFile';
import { closeCharts, openChart } from '../harness/openChart';
import { tells } from '../harness/shortLived';

startForFile();
/** Each test starts on the page 六爻 without open hexagrams. */
beforeEach(async () => {
  await (
    await appOf(page)
  ).evaluate(({ actions, store }) => {
    for (const { id } of store.get().liuyaoTabs) actions.closeLiuYaoTab(id);
    actions.setPage('liuyao');
  });
  await page.getByText('六爻工作区暂无卦盘').waitFor();
});

const dialog = () => page.getByRole('dialog');
const button = (name: string) => page.getByRole('button', { name, exact: true });
const tab = (name: string) => dialog().getByRole('tab', { name });
const lines = () => page.locator('button.ly-row');
/** 初爻 is the lowest. */
const line = (pos: number) => lines().nth(6 - pos);
const text = async (selector: string) =>
  ((await page.locator(selector).textContent()) ?? '').replace(/\s+/g, ' ');

/** Types year, month, day, hour and minute into the dialog. */
async function askAt(...moment: string[]) {
  await dialog().getByRole('combobox', { name: '年', exact: true }).focus();
  for (const part of moment) {
    await page.keyboard.type(part);
    await page.keyboard.press('Tab');
  }
}

const add = () => button('＋ 添加六爻卦盘').or(button('添加六爻卦盘')).first();

async function cast(method: string, enter: () => Promise<void>) {
  await add().click();
  await tab(method).click();
  await enter();
  await dialog().getByRole('button', { name: '排盘' }).click();
  await dialog().waitFor({ state: 'detached' });
}

const byHand = (...values: number[]) =>
  cast('手动排盘', async () => {
    const choices = dialog().locator('.ly-manual select');
    for (const [index, value] of values.entries()) {
      await choices.nth(5 - index).selectOption(String(value));
    }
  });

test('a hexagram is cast by the time of asking, and copied as text', async () => {
  await cast('时间起卦', () => askAt('2024', '2', '10', '10', '30'));
  expect(await text('.ly-head')).toBe('六神山风蛊(巽)归魂山天大畜(艮)二世');
  expect(await text('.ly-info')).toMatch(
    /^时间：2024-02-10 10:30（正月初一）干支：甲辰 丙寅 甲辰 己巳（旬空 寅卯）月建：寅日辰：辰动爻：初爻变卦：山天大畜（艮·二世）/,
  );
  await letReadClipboard(page);
  await tells(page, 'button', '已复制', () => button('复制').click());
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(
    '初爻  青龙  妻财辛丑  ×动  →  父母甲子',
  );

  // The pillar of the day changes at 23:00, the lunar date at midnight.
  await cast('时间起卦', () => askAt('2026', '3', '5', '23', '30'));
  expect(await text('.ly-top > h1')).toBe('泽火革 → 泽雷随');
  expect(await text('.ly-info')).toMatch(/23:30（正月十七）干支：\S+ \S+ 己卯 甲子/);
});

test('coins can be thrown by keyboard, and a stray click or key loses no line', async () => {
  await button('＋ 添加六爻卦盘').click();
  const coins = dialog().getByRole('button', { name: /铜钱|六爻已摇满/ });
  const cells = () => dialog().locator('.ly-cast > li').allTextContents();
  await coins.focus();
  await page.keyboard.press('Space');
  await dialog().getByText('再次点击铜钱求得一爻').waitFor();
  expect((await cells()).at(-1)).toBe('初爻—');
  await page.keyboard.press('Space');
  await expect.poll(async () => (await cells()).at(-1)).toMatch(/初爻[×○]?[老少][阴阳]\d背\d字/);
  expect((await cells()).slice(0, -1).every((cell) => cell.endsWith('—'))).toBe(true);
  await page.mouse.click(5, 300);
  await page.keyboard.press('Escape');
  await page.getByText('确定关闭吗').waitFor();
  await button('取消').last().click();
  await button('重新摇卦').click();
  expect((await cells()).at(-1)).toBe('初爻—');

  expect(await button('排盘').isDisabled()).toBe(true);
  await coins.focus();
  for (let press = 0; press < 14; press++) await page.keyboard.press('Space');
  await dialog().getByText('摇卦结束').waitFor();
  const thrown = (await cells()).map((cell) => /[老少][阴阳]/.exec(cell)?.[0]);
  await button('排盘').click();
  await lines().first().waitFor();
  const drawn = await lines().evaluateAll((rows) =>
    rows.map((row) => {
      const isMoving = row.querySelector('.ly-moving')?.textContent !== '';
      const isYin = row.querySelector('.ly-bar')?.classList.contains('ly-yin');
      return (isMoving ? '老' : '少') + (isYin ? '阴' : '阳');
    }),
  );
  expect(drawn).toEqual(thrown);

  // The same coins cannot be thrown again, so closing an unsaved hexagram asks first.
  const close = page.getByRole('button', { name: /^关闭六爻/ });
  await close.click();
  await dialog().getByText('还没有保存').waitFor();
  await button('取消').click();
  await lines().first().waitFor();
  await close.click();
  await button('确定').click();
  await page.getByText('六爻工作区暂无卦盘').waitFor();
});

test('a throw has the time at which it was begun, not that of the one before', async () => {
  const coins = dialog().getByRole('button', { name: /铜钱/ });
  const toss = async (times: number) => {
    for (let press = 0; press < 2 * times; press++) await coins.click();
  };
  const castAt = async () => {
    await button('排盘').click();
    await lines().first().waitFor();
    return /时间：(\S+ \S{5})/.exec(await text('.ly-info'))?.[1];
  };
  await page.clock.setFixedTime('2030-04-10T21:00');
  await add().click();
  await page.clock.setFixedTime('2030-04-11T09:30');
  await toss(2);
  await page.clock.setFixedTime('2030-04-12T08:15');
  await toss(4);
  expect(await castAt()).toBe('2030-04-11 09:30');

  await add().click();
  // This enters no time.
  await tab('农历').dblclick();
  await toss(2);
  await page.clock.setFixedTime('2030-04-13T10:45');
  await button('重新摇卦').click();
  await toss(6);
  expect(await castAt()).toBe('2030-04-13 10:45');

  await add().click();
  await askAt('2029', '2', '3', '4', '5');
  await toss(1);
  await button('重新摇卦').click();
  await toss(6);
  expect(await castAt()).toBe('2029-02-03 04:05');
  await page.clock.setSystemTime(Date.now());
});

test('lines entered by hand survive a crash, and a stray click or key loses none', async () => {
  await button('＋ 添加六爻卦盘').click();
  await tab('手动排盘').click();
  const first = () => dialog().getByLabel('初爻');
  await first().selectOption('9');
  await expect
    .poll(() => page.evaluate(async () => (await desk.kept.getAll())['draft:cast']))
    .toContain('"manual":[9,');
  await app.kill();
  await restart();
  await button('＋ 添加六爻卦盘').click();
  expect(await first().inputValue()).toBe('9');
  // Choosing another method doesn't clear them.
  await tab('时间起卦').click();
  await page.mouse.click(5, 300);
  await page.keyboard.press('Escape');
  await page.getByText('选好的爻就找不回来了').waitFor();
  await button('确定').click();
  await dialog().first().waitFor({ state: 'detached' });
});

test('a chart that is dropped on the tabs does not clear the coins in the dialog', async () => {
  await openChart(page);
  const chart = page.locator('[data-tab]').filter({ hasText: '张三' });
  await chart.click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await float.locator('[data-tab]').waitFor();
  await chart.waitFor({ state: 'detached' });
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('liuyao'));
  await button('＋ 添加六爻卦盘').click();
  await dialog().getByRole('button', { name: /铜钱/ }).dblclick();
  const strip = (await page.locator('.tabbar').boundingBox())!;
  await dragTabBack(float, page, { x: strip.x + 40, y: strip.y + 10 });
  await page.waitForFunction(({ store }) => store.get().tabs.length === 1, state);
  await button('重新摇卦').waitFor();
  await button('取消').click();
  await closeCharts(page);
});

test('number fields keep only digits, and a missing number is reported', async () => {
  await button('＋ 添加六爻卦盘').click();
  await tab('双数起卦').click();
  await dialog().getByLabel('上卦数字').fill('１２-34');
  expect(await dialog().getByLabel('上卦数字').inputValue()).toBe('1234');
  // A digit that is typed in the middle of the number stays there.
  await page.keyboard.press('Home');
  for (const typed of ['９', 'x', '8']) await page.keyboard.insertText(typed);
  expect(await dialog().getByLabel('上卦数字').inputValue()).toBe('981234');
  await dialog().getByLabel('下卦数字').fill('0');
  await button('排盘').click();
  await dialog().getByRole('alert').getByText('请填写两个有效数字（非 0）').waitFor();
  await dialog().getByLabel('上卦数字').fill('11');
  await dialog().getByLabel('下卦数字').fill('4');
  await button('求财财运').click();
  await button('排盘').click();
  expect(await text('.ly-top > h1')).toBe('火雷噬嗑 → 离为火');
  expect(await text('.ly-top > p')).toBe('近期的财运如何？');
  expect(await page.getByLabel('案例分类').inputValue()).toBe('财运');
});

test('a still hexagram shows its 伏神, and a clicked line its relations', async () => {
  await byHand(8, 7, 7, 7, 7, 7);
  expect(await text('.ly-head')).toBe('六神天风姤(乾)一世');
  expect(await line(2).textContent()).toContain('↑ 伏神：妻财甲寅木');

  await cast('时间起卦', () => askAt('2024', '2', '10', '10', '30'));
  await line(1).click();
  const drawing = page.locator('.ly-rel');
  const middle = drawing.locator('.ly-rel-center');
  expect(await middle.textContent()).toContain('妻财 辛丑土');
  // Month, day, the changed line, the clicked line in the middle and the five others.
  expect(await drawing.locator('.ly-rel-node').count()).toBe(9);
  const labels = await drawing.locator('.ly-rel-label').allTextContents();
  expect(labels.slice(-3).map((label) => label.slice(-1))).toEqual(['克', '旺', '合']);

  await drawing.getByRole('button', { name: /^三爻/ }).press('Enter');
  await expect.poll(() => middle.textContent()).toContain('官鬼 辛酉金');
  expect(await line(3).getAttribute('aria-pressed')).toBe('true');
  await line(3).click();
  await drawing.waitFor({ state: 'detached' });
});

test('a stored hexagram that cannot be drawn takes no other one down, and can be closed', async () => {
  await byHand(7, 7, 7, 7, 7, 7);
  await (
    await appOf(page)
  ).evaluate(({ actions, store }) => {
    const { chart, askTime } = store.get().liuyaoTabs[0]!;
    const strange = { ...chart, timeInfo: { ...chart.timeInfo, monthJian: {} } };
    const id = actions.addLiuYaoTab({ chart: strange as typeof chart, askTime, question: '怪卦' });
    actions.updateLiuYaoTab(id, { savedUid: 'strange' });
  });
  await page.getByText('这张盘的内容有误').waitFor();
  await page.getByRole('tab', { name: '怪卦' }).locator('.tab-close').click();
  await lines().first().waitFor();
});

test('a hexagram uses the window, and its lines stay where they are when one is picked', async () => {
  await cast('时间起卦', () => askAt('2024', '2', '10', '10', '30'));
  const body = page.locator('.ly-chart-body');
  const share = (side: 'clientWidth' | 'clientHeight') =>
    body.evaluate((area, key) => area.querySelector('.ly-board')![key] / area[key], side);
  // In a narrow window, the height below the hexagram is kept for the relations.
  for (const [width, height, side] of [
    [1024, 700, 'clientWidth'],
    [1460, 905, 'clientHeight'],
    [1920, 1080, 'clientHeight'],
  ] as const) {
    const size = `${width} × ${height}`;
    await page.setViewportSize({ width, height });
    await expect.poll(() => share(side), { message: size }).toBeGreaterThan(0.65);
    expect(await body.evaluate((area) => area.scrollHeight > area.clientHeight)).toBe(false);
    const before = await line(1).boundingBox();
    await line(1).click();
    await page.locator('.ly-rel').waitFor();
    expect(await line(1).boundingBox(), size).toEqual(before);
    await line(1).click();
  }
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('a case is saved, updated, verified, closed and opened again', async () => {
  const rows = () => page.locator('.ly-cases li');
  const save = async () => {
    await dialog()
      .getByRole('button', { name: /^(保存|更新)案例$/ })
      .click();
    await dialog().waitFor({ state: 'detached' });
  };
  for (const title of ['测1', '测2']) {
    await byHand(8, 7, 7, 7, 7, 7);
    await button('保存案例').click();
    await dialog().getByPlaceholder(title).waitFor();
    await tells(page, '.ly-message', `已保存到档案库（${title}）`, save);
  }
  await button('更新案例').click();
  await dialog().getByLabel('案例名称').fill('寻猫');
  await dialog().getByLabel('分类', { exact: true }).selectOption('寻人失物');
  await save();
  expect(await page.getByLabel('案例分类').inputValue()).toBe('寻人失物');

  await button('批注 · 反馈（同页）').click();
  // The first 验卦 is stored when the user leaves it.
  await page.getByLabel('验卦反馈').fill('三日后在树下找到');
  await page.getByRole('tab').first().click({ button: 'right' });
  await page.getByRole('menuitem', { name: '全部关闭' }).click();
  await expect.poll(() => rows().count()).toBe(2);
  const found = rows().filter({ hasText: '寻猫' });
  await expect.poll(() => found.textContent()).toMatch(/天风姤.*寻人失物已验卦删除$/);
  await found.getByRole('button', { name: /^寻猫/ }).dblclick();
  await expect.poll(() => page.getByLabel('验卦反馈').inputValue()).toBe('三日后在树下找到');
  await button('更新案例').waitFor();
  expect(await page.locator('[data-tab]').count()).toBe(1);
  // Changes the case from outside, as the Library or another tab of it does.
  const changeElsewhere = (category: string, feedback: string) =>
    page.evaluate(
      async ([filed, told]) => {
        const row = (await desk.liuyao.listCases()).find(({ title }) => title === '寻猫');
        await desk.liuyao.updateFeedback(row!.uid, told);
        await desk.liuyao.setCaseCategory(row!.uid, filed);
      },
      [category, feedback] as const,
    );
  await changeElsewhere('财运', '五日后自己回来');
  await expect.poll(() => page.getByLabel('案例分类').inputValue()).toBe('财运');
  expect(await page.getByLabel('验卦反馈').inputValue()).toBe('五日后自己回来');
  await page.getByLabel('验卦反馈').fill('写到一半');
  await changeElsewhere('其他', '又走了');
  await expect.poll(() => page.getByLabel('案例分类').inputValue()).toBe('其他');
  expect(await page.getByLabel('验卦反馈').inputValue()).toBe('写到一半');
  // Text that is typed while the first part is being saved is kept, too.
  await page.getByLabel('验卦反馈').focus();
  await button('保存反馈').evaluate((save: HTMLElement) => {
    save.click();
    document.execCommand('insertText', false, '，接着写');
  });
  const savedFeedback = () =>
    page.evaluate(
      async () => (await desk.liuyao.listCases()).find(({ title }) => title === '寻猫')?.feedback,
    );
  await expect.poll(savedFeedback).toBe('写到一半');
  await page.getByRole('button', { name: /^关闭六爻/ }).click();
  await found.getByText('验卦未保存').waitFor();
  await rows().getByRole('button', { name: /^寻猫/ }).click();
  await expect.poll(() => page.getByLabel('验卦反馈').inputValue()).toBe('写到一半，接着写');
  await button('批注 · 反馈（同页）').click();
});

test('cases are paged, filtered and deleted; one from the Library opens a single tab', async () => {
  await page.evaluate(async () => {
    const [first] = await desk.liuyao.listCases();
    const { chartJson, benGua, askTime } = (await desk.liuyao.getCase(first!.uid))!;
    for (const title of '甲乙丙丁戊己庚') {
      await desk.liuyao.saveCase({ title, benGua, askTime, chartJson, category: '出行平安' });
    }
    const broken = '{"benGua":{"name":"乾为天"}}';
    await desk.liuyao.saveCase({ title: '残卷', askTime, chartJson: broken });
  });
  await page.getByText('1/2（共 10 条）').waitFor();
  await page.getByRole('button', { name: /^出行平安/ }).click();
  await page.getByText('我的案例（7）').waitFor();
  await button('删除：丁').click();
  await page.getByText('「丁」').waitFor();
  await button('确定').click();
  await page.getByText('我的案例（6）').waitFor();

  await button('全部').click();
  await page.getByRole('button', { name: /^残卷/ }).click();
  await page.getByText('加载失败：这个案例保存的卦象不完整').waitFor();
  await page.getByText('六爻工作区暂无卦盘').waitFor();

  await page.getByTitle('档案库').click();
  await page.getByRole('tab', { name: '测卦' }).click();
  await page.locator('tbody tr', { hasText: '戊' }).getByText('打开').click();
  await lines().first().waitFor();
  await page.getByTitle('首页').click();
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('liuyao'));
  await lines().first().waitFor();
  expect(await page.locator('[data-tab]').count()).toBe(1);
});

test('a tab keeps its data in a window of its own, back again and after a restart', async () => {
  await byHand(8, 7, 7, 7, 7, 7);
  const state = await appOf(page);
  const savedUid = await page.evaluate(async () => {
    const { uid } = (await desk.liuyao.listCases())[0]!;
    await desk.liuyao.setCaseCategory(uid, '财运');
    return uid;
  });
  const id = await state.evaluate(({ actions, store }, uid) => {
    const { activeLiuYaoTabId: active } = store.get();
    actions.updateLiuYaoTab(active, { savedUid: uid, feedback: '应了', category: '财运' });
    return active;
  }, savedUid);
  await byHand(7, 7, 7, 7, 7, 7);
  const first = page.getByRole('tab', { name: /天风姤/ });
  await first.click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await float.locator('.ly-board').waitFor();
  expect(await float.locator('.statusbar, [aria-label="添加六爻卦盘"]').count()).toBe(0);
  await float.getByRole('button', { name: '更新案例' }).waitFor();
  await first.waitFor({ state: 'detached' });

  const target = (await page.getByRole('tab', { name: /乾为天/ }).boundingBox())!;
  await dragTabBack(float, page, { x: target.x + 4, y: target.y + 10 });
  await first.waitFor();
  const tabs = () =>
    appOf(page).then((open) => open.evaluate(({ store }) => store.get().liuyaoTabs));
  const back = { id, savedUid, feedback: '应了', category: '财运' };
  expect(await tabs()).toMatchObject([back, { chart: { benGua: { name: '乾为天' } } }]);

  await restart();
  await lines().first().waitFor();
  expect(await tabs()).toMatchObject([back, { chart: { benGua: { name: '乾为天' } } }]);
});

test('windows share the 验卦 of a case, and unsaved boards follow renamed categories', async () => {
  await byHand(7, 7, 7, 7, 7, 7);
  const cast = page.getByRole('tab', { name: /乾为天/ });
  await cast.click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await float.locator('.ly-board').waitFor();
  await cast.waitFor({ state: 'detached' });
  const uid = await page.evaluate(
    async () => (await desk.liuyao.listCases()).find(({ title }) => title === '寻猫')!.uid,
  );
  for (const where of [page, float]) {
    await (
      await appOf(where)
    ).evaluate(({ actions }, wanted) => actions.setLiuyaoFocus(wanted), uid);
    await where.getByRole('button', { name: '更新案例' }).waitFor();
  }
  const field = (where: Page) => where.getByLabel('验卦反馈');
  for (const where of [page, float]) {
    if ((await field(where).count()) === 0)
      await where.getByRole('button', { name: '批注 · 反馈（同页）' }).click();
  }
  await field(page).fill('前半句');
  await expect.poll(() => field(float).inputValue()).toBe('前半句');
  await field(float).fill('前半句，后半句');
  await expect.poll(() => field(page).inputValue()).toBe('前半句，后半句');
  await tells(page, '.ly-message', '反馈已记录（验卦）', () => button('保存反馈').click());
  const stored = () => page.evaluate(async (id) => (await desk.liuyao.getCase(id))?.feedback, uid);
  await expect.poll(stored).toBe('前半句，后半句');

  const state = await appOf(float);
  const unsaved = () =>
    state.evaluate(({ store }) => {
      const tab = store.get().liuyaoTabs.find(({ savedUid }) => !savedUid);
      return [tab?.category, tab?.chart.category];
    });
  await state.evaluate(({ actions, store }) => {
    const { id, chart } = store.get().liuyaoTabs.find(({ savedUid }) => !savedUid)!;
    actions.updateLiuYaoTab(id, { category: '财运', chart: { ...chart, category: '财运' } });
  });
  await page.evaluate(async () => {
    const { id } = (await desk.caseCategory.list()).find(({ name }) => name === '财运')!;
    await desk.caseCategory.rename(id, '钱财');
  });
  await expect.poll(unsaved).toEqual(['钱财', '钱财']);

  await field(float).fill('没有写完');
  await page.evaluate((id) => desk.liuyao.deleteCase(id), uid);
  await float.getByRole('button', { name: '保存反馈' }).waitFor({ state: 'detached' });
  expect(await field(float).inputValue()).toBe('没有写完');
  await float.close();
  // Its boards return to the main window.
  await cast.waitFor();
});

test('an unsaved hexagram returns when its window closes, and 全部关闭 asks first', async () => {
  await byHand(8, 7, 7, 7, 7, 7);
  const cast = page.getByRole('tab', { name: /天风姤/ });
  await cast.click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await float.locator('.ly-board').waitFor();
  await cast.waitFor({ state: 'detached' });
  await float.close();
  await cast.waitFor();

  await byHand(7, 7, 7, 7, 7, 7);
  await cast.click({ button: 'right' });
  await page.getByRole('menuitem', { name: '全部关闭' }).click();
  await dialog()
    .getByText(/天风姤.*」\s*「.*乾为天/)
    .waitFor();
  await button('确定').click();
  await page.getByText('六爻工作区暂无卦盘').waitFor();
});
