import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { SKINS } from '../../renderer/src/settings/appearance/skin';
import { appOf, dialogsOf } from '../harness/appState';
import { app, page, restart, startForFile } from '../harness/forFile';
import { chartOf, openChart, setSetting } from '../harness/openChart';

// This locale may not be installed.
startForFile({ env: { LC_ALL: 'zh_CN.UTF-8' } });

const lookOf = (window: Page) =>
  window.evaluate(() => {
    const { dataset, style } = document.documentElement;
    const { backgroundColor } = getComputedStyle(document.body);
    return { skin: dataset['skin'], scale: style.getPropertyValue('--fs-ui'), backgroundColor };
  });

test('skin, text size and traditional characters change in all windows at once', async () => {
  const float = await app.newWindow(() =>
    page.evaluate((tab) => {
      const payload = { type: 'chart' as const, uid: 't', title: '张三', tab: { ...tab, id: 't' } };
      return desk.window.createFloat({ floatId: 'chart-tab-t', payload });
    }, chartOf()),
  );
  await appOf(float);
  const backgrounds = new Set<string>();
  for (const { id } of SKINS) {
    await setSetting(page, 'app.skin', id);
    const { skin, backgroundColor } = await lookOf(page);
    expect(skin).toBe(id);
    backgrounds.add(backgroundColor);
    await float.waitForFunction(
      (wanted) => document.documentElement.dataset['skin'] === wanted,
      id,
    );
    expect((await lookOf(float)).backgroundColor).toBe(backgroundColor);
  }
  expect(backgrounds.size).toBe(SKINS.length);
  await setSetting(page, 'app.fontScale', '150');
  await float.waitForFunction(
    () => document.documentElement.style.getPropertyValue('--fs-ui') === '1.5',
  );

  // The person's name stays as it was typed.
  await setSetting(page, 'app.complex', '1');
  await page.getByText('檔案庫').first().waitFor();
  await float.getByText('天機').first().waitFor();
  await expect.poll(() => float.title()).toBe('命盤 · 张三');
  expect(await float.getByText('张三').count()).toBeGreaterThan(0);
  expect(await float.getByText('張三').count()).toBe(0);
  await setSetting(page, 'app.complex', '0');
  await float.getByText('天机').first().waitFor();
  await expect.poll(() => float.title()).toBe('命盘 · 张三');
  await page.evaluate(() => desk.window.closeFloat('chart-tab-t'));
});

test('the first frame after a start has the stored skin and text size', async () => {
  await setSetting(page, 'app.skin', 'cyber');
  await setSetting(page, 'app.fontScale', '150');
  await restart();
  const look = { skin: 'cyber', scale: '1.5', backgroundColor: 'rgb(20, 16, 31)' };
  expect(await lookOf(page)).toEqual(look);

  await page.addInitScript(() => {
    requestAnimationFrame(() => {
      const { dataset, style } = document.documentElement;
      const { backgroundColor } = getComputedStyle(document.body);
      const seen = { skin: dataset['skin'], scale: style.getPropertyValue('--fs-ui') };
      Object.assign(globalThis, { firstFrame: { ...seen, backgroundColor } });
    });
  });
  await page.reload();
  const firstFrame = await page.waitForFunction(
    () => Reflect.get(globalThis, 'firstFrame') as unknown,
  );
  expect(await firstFrame.jsonValue()).toEqual(look);

  // Until that frame, the window shows what is behind the page.
  await page.addStyleTag({
    content:
      'html, body { background: none; color-scheme: light !important } #root { display: none }',
  });
  const clip = { x: 0, y: 0, width: 1, height: 1 };
  const behind = await sharp(await page.screenshot({ clip }))
    .removeAlpha()
    .raw()
    .toBuffer();
  expect(`rgb(${[...behind].join(', ')})`).toBe(look.backgroundColor);
  await page.reload();
});

test('all tabs come back after a restart', async () => {
  const askTime = '2024-03-01 10:00';
  const state = await appOf(page);
  const before = await state.evaluate(
    ({ actions, store }, [chart, moment]) => {
      actions.addTab(chart);
      actions.addTab({ ...chart, shushu: 'char8' });
      actions.setPage('chart');
      actions.addQimenTab({ askTime: moment, question: '能否成交' });
      const reading = { benGua: { name: '水雷屯' }, yaoList: [] };
      actions.addLiuYaoTab({ askTime: moment, chart: reading as never });
      const { page: shown, tabs, activeTabId, qimenTabs, liuyaoTabs } = store.get();
      return { page: shown, tabs, activeTabId, qimenTabs, liuyaoTabs };
    },
    [chartOf(), askTime] as const,
  );
  expect(before).toMatchObject({ page: 'chart', tabs: { length: 2 } });

  await restart();
  const after = await (await appOf(page)).evaluate(({ store }) => store.get());
  expect(after).toMatchObject(before);
});

test('a birth after 23:00 counts as the next day, or as the same one if so set', async () => {
  await openChart(page);
  const lunarDate = (text: string) => page.getByText(`农历:${text}`).waitFor();
  await lunarDate('1984年正月初四子时');
  await setSetting(page, 'mingpan.zishi', 'currentDay');
  await lunarDate('1984年正月初三子时');
  await page.getByTitle('首页').click();
});

test('texts and hints are shown in traditional characters, typed text stays', async () => {
  await setSetting(page, 'app.sidebarCollapsed', '0');
  const navigation = page.getByRole('navigation');
  await navigation.getByText('紫微斗数').waitFor();
  const dialogs = await dialogsOf(page);
  await dialogs.evaluate((service) => void service.prompt('删除里長的「后土財運」？', '干支'));
  const dialog = page.getByRole('dialog');
  await dialog.getByText('删除里長的「后土財運」？').waitFor();
  const wholePage = () => page.locator('body').innerHTML();
  await page.getByText('命盘总数').waitFor();
  const before = await wholePage();
  await setSetting(page, 'app.complex', '1');
  await navigation.getByText('紫微斗數').waitFor();
  await dialog.getByText('刪除里長的「后土財運」？').waitFor();
  const field = page.getByRole('textbox');
  expect(await field.inputValue()).toBe('干支');
  expect(await field.getAttribute('placeholder')).toBe('留空則使用默認標題');
  await setSetting(page, 'app.complex', '0');
  await navigation.getByText('紫微斗数').waitFor();
  expect(await wholePage()).toBe(before);
  await field.press('Escape');

  // React changes texts and hints in place, so they must be converted again.
  await setSetting(page, 'app.complex', '1');
  await navigation.getByText('檔案庫').click();
  for (const branch of ['子', '丑']) await page.getByLabel('命宮').selectOption(branch);
  await page.getByText('命宮在 丑').waitFor();
  await page.getByRole('button', { name: '收起菜單' }).click();
  await page.getByRole('button', { name: '展開菜單' }).click();
  await setSetting(page, 'app.complex', '0');
  await page.getByRole('button', { name: '收起菜单' }).waitFor();
});

test.each([
  ['confirm', ['Enter'], false],
  ['confirm', ['Escape'], false],
  ['confirm', ['Tab', 'Enter'], true],
  ['confirmHarmless', ['Enter'], true],
  ['confirmHarmless', ['Escape'], false],
  ['alert', ['Escape'], undefined],
] as const)('%s answers to %j and gives the focus back', async (kind, keys, expected) => {
  const dialogs = await dialogsOf(page);
  await page.getByRole('button', { name: /菜单$/ }).focus();
  const answer = dialogs.evaluate(async (service, ask) => service[ask]('删除？\n不能恢复'), kind);
  await page.getByRole('dialog').waitFor();
  for (const key of keys) await page.keyboard.press(key);
  expect(await answer).toBe(expected);
  expect(await page.evaluate(() => document.activeElement?.ariaLabel)).toMatch(/菜单$/);
});

test('a press beside a question refuses, and Escape also works after a press on its text', async () => {
  const dialogs = await dialogsOf(page);
  const question = page.getByText('删除？');
  for (const refuse of [
    // The first presses beside it may be meant for the page.
    () =>
      expect
        .poll(() => page.mouse.click(5, 5).then(() => question.count()), { interval: 200 })
        .toBe(0),
    () => question.click().then(() => page.keyboard.press('Escape')),
  ]) {
    const answer = dialogs.evaluate((service) => service.confirm('删除？'));
    await question.waitFor();
    await refuse();
    expect(await answer).toBe(false);
  }
});

async function openSearch() {
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('library'));
  const field = page.getByRole('searchbox').first();
  await field.focus();
  return field;
}

test('a message waits for the end of a text, whose next letters do not answer it', async () => {
  const dialogs = await dialogsOf(page);
  const dialog = page.getByRole('dialog');
  const field = await openSearch();
  const keyboard = await page.context().newCDPSession(page);
  const word = { text: 'ming', selectionStart: 4, selectionEnd: 4 };
  await keyboard.send('Input.imeSetComposition', word);
  const answer = dialogs.evaluate((service) => service.confirmHarmless('开始同步？'));
  await keyboard.send('Input.insertText', { text: '命' });
  await page.keyboard.type('gong', { delay: 300 });
  expect(await field.inputValue()).toBe('命gong');
  await dialog.waitFor();
  await page.keyboard.type('ge ju ');
  for (const key of ['Tab', 'Enter']) await page.keyboard.press(key);
  expect(await dialog.count()).toBe(1);
  await expect
    .poll(() => page.keyboard.press('Enter').then(() => dialog.count()), { interval: 200 })
    .toBe(0);
  expect(await answer).toBe(false);
  await field.fill('');
});

test.each([
  ['a click', 'click', {}],
  ['Tab', 'keydown', { key: 'Tab' }],
  ['Enter', 'keydown', { key: 'Enter' }],
])('a message opens at once after %s, although a letter was typed before', async (_, name, how) => {
  await openSearch();
  const waited = await (
    await dialogsOf(page)
  ).evaluate(
    async ({ alert }, [type, init]) => {
      const field = document.querySelector('input[type=search]')!;
      const start = performance.now();
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }));
      void alert('存好了');
      const isOpen = () => document.querySelector('dialog:modal') !== null;
      if (isOpen()) return 0;
      field.dispatchEvent(new KeyboardEvent(type, { ...init, bubbles: true }));
      while (!isOpen()) await new Promise((resolve) => setTimeout(resolve));
      return performance.now() - start;
    },
    [name, how] as const,
  );
  await page.keyboard.press('Enter');
  expect(waited).toBeGreaterThan(0);
  expect(waited).toBeLessThan(600);
});

test('a key that is held down while a dialog opens or closes acts once', async () => {
  const hold = async () => {
    for (let times = 0; times < 4; times++) await page.keyboard.down('Enter');
    await page.keyboard.up('Enter');
  };
  const dialog = page.getByRole('dialog');
  await page.getByRole('button', { name: '关于', exact: true }).focus();
  await hold();
  // The focus is on this button, which would say 已复制.
  await dialog.getByRole('button', { name: '复制', exact: true }).first().waitFor();
  await dialog.getByRole('button', { name: '关闭' }).focus();
  await hold();
  expect(await dialog.count()).toBe(0);
});

test('a window that cannot be drawn offers a report and a way back', async () => {
  const tabs = async () => (await appOf(page)).evaluate(({ store }) => store.get().tabs);
  const before = await tabs();
  let told = '';
  page.on('dialog', (box) => {
    told = box.message();
    void box.accept();
  });
  await (
    await appOf(page)
  ).evaluate(({ store }) => {
    const settings = {
      get 'nav.paipanList'(): string {
        throw new Error('菜单画不出来');
      },
    };
    store.set({ settings });
  });
  await page.getByText('界面出现问题').waitFor();
  await page.getByText('菜单画不出来').waitFor();
  await page.getByRole('button', { name: '复制诊断信息' }).click();
  await expect.poll(() => told).toBe('诊断信息已复制到剪贴板，请粘贴发给开发者');
  await page.getByRole('button', { name: '返回' }).click();
  expect(await tabs()).toEqual(before);
});

test('a window whose page cannot be loaded says so, and 返回 opens another page', async () => {
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('recent'));
  await page.getByRole('heading', { name: '最近打开' }).waitFor();
  await page.route(/assets\/Recent.*\.js/, (route) => route.abort());
  await page.reload();
  await page.getByText('界面出现问题').waitFor();
  await page.getByRole('button', { name: '返回' }).click();
  await page.getByRole('main', { name: '命盘' }).waitFor();
});
