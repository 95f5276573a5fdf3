import { expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { dragTabBack } from '../harness/drag';
import { app, page as main, startForFile } from '../harness/forFile';
import { setSetting } from '../harness/openChart';
import { tells } from '../harness/shortLived';

startForFile({
  open: async () => (await appOf(main)).evaluate(({ actions }) => actions.setPage('qimen')),
});

const button = (name: string | RegExp, page = main) => page.getByRole('button', { name });
const palace = (name: string) => main.getByRole('button', { name: `${name}宫`, exact: true });
const fact = (label: string) =>
  main.locator('.qm-fact', { has: main.getByText(label, { exact: true }) }).locator('dd');
const activeTab = () => main.locator('[data-tab][aria-selected=true] .tab-name').textContent();
const addBoard = async (askTime: string) =>
  (await appOf(main)).evaluate(
    ({ actions }, time) => actions.addQimenTab({ askTime: time }),
    askTime,
  );

test('a board is cast for the moment that was entered', async () => {
  await button('＋ 添加一个奇门盘').click();
  const dialog = main.getByRole('dialog');
  for (const [name, value] of [
    ['年', '2026'],
    ['月', '2'],
    ['日', '10'],
    ['时', '23'],
    ['分', '30'],
  ] as const) {
    await dialog.getByRole('combobox', { name, exact: true }).focus();
    await main.keyboard.type(value);
    await main.keyboard.press('Enter');
  }
  await dialog.getByText('晚子时(23-24点) = 视为次日').waitFor();
  await dialog.getByRole('combobox', { name: '时', exact: true }).focus();
  await main.keyboard.type('10');
  await main.keyboard.press('Enter');
  await dialog.getByLabel('所问之事').fill('今天能否成交');
  await main.keyboard.press('Enter');

  await expect.poll(activeTab).toBe('奇门 · 今天能否… · 阳遁五局');
  expect(await palace('艮8').textContent()).toContain('天心');
  expect(await palace('艮8').locator('.qm-fu').count()).toBe(1);
  expect(await palace('巽4').textContent()).toContain('开门');
  expect(await palace('巽4').locator('.qm-shi').count()).toBe(1);
  expect(await fact('马星').textContent()).toBe('天马戌');
  expect(await fact('空亡').textContent()).toBe('日子丑 时申酉');
});

test('a step is a double hour, also over midnight, and 复原 leads back', async () => {
  await addBoard('2026-01-01 23:00');
  const name = await activeTab();
  expect(await button('复原').isDisabled()).toBe(true);
  await button('下一局').click();
  await expect.poll(() => fact('日期').textContent()).toMatch(/^2026-01-02 01:00/);
  expect(await activeTab()).not.toBe(name);
  await button('复原').click();
  await expect.poll(activeTab).toBe(name);
});

test('an open board takes new rules only after 应用设置, but display settings at once', async () => {
  await addBoard('2026-02-10 10:30');
  const apply = button(/^应用设置/);
  await setSetting(main, 'qimen.showGua', '0');
  await expect.poll(() => main.locator('.qm-gua').allTextContents()).toEqual(Array(9).fill(''));
  expect(await apply.getAttribute('aria-label')).not.toContain('已变更');
  await setSetting(main, 'qimen.showGua', '1');

  await setSetting(main, 'qimen.zhuanpan.centerGong', 'gen8');
  await expect.poll(() => apply.getAttribute('aria-label')).toContain('已变更');
  expect(await main.getByText('中宫寄艮8').count()).toBe(0);
  const applied = (told: string) => tells(main, '[role=status]', told, () => apply.click());
  await applied('已按当前设置重排本盘');
  await main.getByText('中宫寄艮8').waitFor();
  await applied('取局口径已是最新，无需应用');
  await setSetting(main, 'qimen.zhuanpan.centerGong', 'kun2');
  await apply.click();
});

test('palaces are selected by mouse or keyboard, and each tab keeps its selection', async () => {
  const selected = () =>
    main
      .locator('.qm-cell[aria-pressed=true]')
      .evaluateAll((all) => all.map((one) => one.ariaLabel));
  await addBoard('2026-02-10 10:30');
  await palace('巽4').click();
  await expect.poll(() => main.locator('.qm-rel-scroll title').count()).toBeGreaterThan(15);
  await main.getByText('迫·克', { exact: true }).waitFor();
  await main.getByText('冲·克', { exact: true }).waitFor();
  for (const [key, expected] of [
    ['ArrowRight', ['离9宫']],
    ['ArrowUp', ['离9宫']],
    ['ArrowDown', ['中5宫']],
    ['5', []],
    ['ArrowLeft', ['震3宫']],
    ['Escape', []],
    ['7', ['兑7宫']],
  ] as const) {
    await main.keyboard.press(key);
    await expect.poll(selected, { message: key }).toEqual(expected);
  }
  await main.getByRole('tab', { name: '数字' }).click();
  await main.getByText('兑 2', { exact: true }).waitFor();
  await main.keyboard.press('ArrowLeft');
  await expect.poll(selected).toEqual(['中5宫']);
  await main.keyboard.press('ArrowRight');

  await addBoard('2026-02-10 12:30');
  await expect.poll(selected).toEqual([]);
  const tabs = main.locator('[data-tab]');
  await tabs.nth(-2).click();
  await expect.poll(selected).toEqual(['兑7宫']);
  // With the focus on the tabs, the arrow keys switch between them.
  await main.keyboard.press('ArrowRight');
  await expect.poll(selected).toEqual([]);
});

test('a board that opens under a resting pointer explains no palace until the pointer moves', async () => {
  const explained = () => main.locator('.qm-hover').allTextContents();
  await addBoard('2026-02-10 10:30');
  const { x, y, width, height } = (await palace('离9').boundingBox())!;
  const point = { x: x + width / 2, y: y + height / 2 };
  const state = await appOf(main);
  await state.evaluate(({ actions }) => actions.setPage('home'));
  await main.mouse.move(point.x, point.y);
  // The browser tells the page what has come under the pointer.
  const entered = main.evaluate(
    () =>
      new Promise<void>((resolve) => {
        addEventListener('pointerover', ({ target }) => {
          if ((target as Element).closest('.qm-cell')) requestAnimationFrame(() => resolve());
        });
      }),
  );
  await state.evaluate(({ actions }) => actions.setPage('qimen'));
  await entered;
  expect(await explained()).toEqual([]);
  await main.mouse.move(point.x + 1, point.y);
  await expect.poll(explained).toEqual([expect.stringMatching(/^离9/)]);
  await main.mouse.move(0, 0);
});

test('if a moment has no board, the page says why, and 下一局 goes on', async () => {
  await setSetting(main, 'qimen.defaultDish', 'feipan');
  await setSetting(main, 'qimen.feipan.centerMenIn', '0');
  await addBoard('2026-02-01 03:00');
  await main.getByText('这张奇门盘暂时出不来').waitFor();
  await main.getByText('而「中门参与飞宫」已关').waitFor();
  await button('下一局').click();
  await palace('中5').waitFor();
  await setSetting(main, 'qimen.defaultDish', 'zhuanpan');
  await setSetting(main, 'qimen.feipan.centerMenIn', '1');
});

test('a board moves to its own window, and back while another page is open', async () => {
  await addBoard('2026-02-10 10:30');
  await main.locator('[data-tab][aria-selected=true]').click({ button: 'right' });
  const before = await main.locator('[data-tab]').count();
  const float = await app.newWindow(() =>
    main.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await float.locator('.qm-grid').waitFor();
  expect(await float.locator('.qm-head-facts').textContent()).toBe(
    '阳遁五局 中元2026-02-10 10:30日乙卯 时辛巳立春',
  );
  expect(await button('下一局', float).count()).toBe(1);
  expect(await button(/保存案例|应用设置/, float).count()).toBe(0);
  await expect.poll(() => main.locator('[data-tab]').count()).toBe(before - 1);

  await (await appOf(main)).evaluate(({ actions }) => actions.setPage('chart'));
  await main.getByText('工作区暂无命盘').waitFor();
  const strip = (await main.locator('.tabbar').boundingBox())!;
  await dragTabBack(float, main, { x: strip.x + 200, y: strip.y + 15 });
  await main.locator('.qm-grid').waitFor();
  await expect.poll(() => main.locator('[data-tab]').count()).toBe(before);
});
