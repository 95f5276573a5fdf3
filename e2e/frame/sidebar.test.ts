/*
 * Tests how the sidebar leads to pages, and how it folds and unfolds with the dock. Buttons are
 * looked up inside the navigation and pages by the name of their main region, so a click is judged
 * by the page that appears. The button 展开菜单 stands for a narrow sidebar and 收起菜单 for a wide one.
 * The last test goes through the pages by app actions and compares where their titles stand.
 */
import { expect, test } from 'vitest';
import { PAIPAN_LABELS } from '../../renderer/src/settings/paipanList';
import { appOf } from '../harness/appState';
import { page, startForFile } from '../harness/forFile';
import { setSetting } from '../harness/openChart';

/**
 * These are the main headings of the pages, which can differ from the sidebar's own labels.
 */
const TITLES = {
  home: '首页',
  recent: '最近打开',
  library: '档案库',
  kb: '知识库',
  study: 'AI 解读',
  market: '资源市场',
  plaza: '研习广场',
  certification: '认证中心',
  settings: '设置',
  help: '使用帮助',
} as const;

startForFile();

const entry = (name: string) => page.getByRole('navigation').getByRole('button', { name });
const shownPage = (name: string) => page.getByRole('main', { name });

test('the narrow sidebar opens a group beside itself', async () => {
  await entry('排盘').click();
  const group = page.getByRole('dialog', { name: '排盘' });
  await group.getByRole('button', { name: PAIPAN_LABELS.char8 }).click();
  await shownPage('命盘').waitFor();
  expect(await group.count()).toBe(0);
  const state = await appOf(page);
  // The choice in the group also has to set the system in the app state.
  expect(await state.evaluate(({ store }) => store.get().shushu)).toBe('char8');
  expect(await entry('排盘').getAttribute('aria-current')).toBe('page');
});

test('every entry of the wide sidebar leads to its page', async () => {
  await page.getByRole('navigation').hover();
  await entry('展开菜单').click();
  for (const name of ['首页', '最近打开', '档案库']) {
    await entry(name).click();
    await shownPage(name).waitFor();
  }
  await entry(PAIPAN_LABELS.ziwei).click();
  await shownPage('命盘').waitFor();
  // The group is open at this point, so this click folds it and its entries go away.
  await entry('排盘').click();
  expect(await entry(PAIPAN_LABELS.ziwei).count()).toBe(0);

  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setSettingValue('nav.paipanList', 'char8'));
  await entry('排盘').click();
  // Seeing 八字 first proves that the group is open, so the missing 紫微 is due to the setting.
  await entry(PAIPAN_LABELS.char8).waitFor();
  expect(await entry(PAIPAN_LABELS.ziwei).count()).toBe(0);
});

test('the sidebar folds when the study panel opens, and unfolds when it closes', async () => {
  const state = await appOf(page);
  const openPanel = (key: 'study' | 'timeline') =>
    state.evaluate(({ actions }, dock) => actions.setRightDock(dock), key);
  await openPanel('study');
  // Unfolding by hand while the study panel is open lasts until that panel is opened the next
  // time.
  await entry('展开菜单').click();
  await entry('收起菜单').waitFor();
  await openPanel('timeline');
  await openPanel('study');
  await entry('展开菜单').waitFor();
  await openPanel('timeline');
  await entry('收起菜单').waitFor();
});

test.each(['100', '150'])(
  'titles have the same place on all pages (text size %s)',
  async (size) => {
    await page.setViewportSize({ width: 1024, height: 700 });
    await setSetting(page, 'app.fontScale', size);
    const state = await appOf(page);
    const places: object[] = [];
    for (const key of Object.keys(TITLES) as (keyof typeof TITLES)[]) {
      await state.evaluate(({ actions }, next) => actions.setPage(next), key);
      const title = page.getByRole('heading', { level: 1, name: TITLES[key] });
      const { x, y, height } = (await title.boundingBox())!;
      // The middle is compared, so titles of different heights still agree if they are centred on
      // one line. It is rounded to whole pixels, whereas x must match exactly.
      places.push({ x, middle: Math.round(y + height / 2) });
    }
    expect(places).toEqual(places.map(() => places[0]));
  },
);
