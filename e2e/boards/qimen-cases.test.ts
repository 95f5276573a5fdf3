import { expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { page, restart, startForFile } from '../harness/forFile';
import { setSetting } from '../harness/openChart';
import { tells } from '../harness/shortLived';

startForFile({
  open: async () => (await appOf(page)).evaluate(({ actions }) => actions.setPage('qimen')),
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const saveMark = () => page.locator('[data-tab][aria-selected=true] [data-save]');
const palaces = () => page.locator('.qm-cell').allTextContents();
const tabName = () => page.locator('.tab-name').textContent();
const cases = () => page.evaluate(() => desk.qimen.listCases());

test('saving another hour over a case asks first, and keeps its title and category', async () => {
  await (
    await appOf(page)
  ).evaluate(({ actions }) => {
    actions.addQimenTab({
      askTime: '2026-02-10 10:30',
      question: '今天能否成交',
      category: '财运',
    });
  });
  await button('保存案例').click();
  // The manager opens over this dialog, and typing starts in its field.
  await page.getByRole('dialog').getByText('管理分类').click();
  await page.getByText('案例分类管理').waitFor();
  await page.keyboard.type('开业');
  expect(await page.getByLabel('新分类名').inputValue()).toBe('开业');
  await page.keyboard.press('Escape');
  await page.getByLabel('标题').fill('城南铺面');
  await tells(page, '.qm-saved', '已保存到档案库（城南铺面）', () =>
    page.getByRole('dialog').getByRole('button', { name: '保存案例' }).click(),
  );
  await page.getByText('已保存', { exact: true }).waitFor();
  expect(await tabName()).toBe('城南铺面');

  const [stored] = await cases();
  await page.evaluate((uid) => desk.qimen.setCaseCategory(uid, '事业'), stored!.uid);
  await button('下一局').click();
  expect(await saveMark().textContent()).toBe('存');
  const asked = page.getByText(
    '案例「城南铺面」存的是 2026-02-10 10:30 的盘，现在盘上是 2026-02-10 12:30。',
  );
  await saveMark().click();
  await asked.waitFor();
  await button('取消').click();
  await expect.poll(() => saveMark().textContent()).toBe('存');
  expect(await cases()).toMatchObject([{ askTime: '2026-02-10 10:30' }]);
  await saveMark().click();
  await asked.waitFor();
  await button('确定').click();
  await page.getByText('已更新案例「城南铺面」').waitFor();
  await page.keyboard.press('Enter');
  await expect.poll(() => saveMark().textContent()).toBe('已存');
  expect(await tabName()).toBe('城南铺面');
  expect(await cases()).toMatchObject([
    {
      uid: stored!.uid,
      title: '城南铺面',
      question: '今天能否成交',
      category: '事业',
      askTime: '2026-02-10 12:30',
    },
  ]);
});

test('a case belongs to the board for which it was saved, also after other rules', async () => {
  const apply = async (key: Parameters<typeof setSetting>[1], value: string) => {
    await setSetting(page, key, value);
    await page.getByRole('button', { name: /^应用设置（取局口径已变更）/ }).click();
  };
  const board = await palaces();
  await setSetting(page, 'qimen.dock', 'notes');
  const note = page.getByLabel('批注', { exact: true });
  await note.fill('转盘的半句');
  await apply('qimen.zishi', 'currentDay');
  expect(await saveMark().textContent()).toBe('已存');
  expect(await tabName()).toBe('城南铺面');

  await apply('qimen.defaultDish', 'feipan');
  await expect.poll(() => saveMark().textContent()).toBe('存');
  expect(await palaces()).not.toEqual(board);
  expect(await note.inputValue()).toBe('');
  await note.fill('飞盘的半句');
  expect(await page.getByText('已保存', { exact: true }).count()).toBe(0);
  await saveMark().click();
  await page.getByText('案例「城南铺面」是按另一套取局口径排的').waitFor();
  await button('取消').click();

  await apply('qimen.defaultDish', 'zhuanpan');
  await expect.poll(() => saveMark().textContent()).toBe('已存');
  expect(await palaces()).toEqual(board);
  expect(await note.inputValue()).toBe('转盘的半句');

  // Beside an hour that isn't saved, a note has no other place and goes along.
  await button('下一局').click();
  await note.fill('下一局的半句');
  for (const [dish, saved] of [
    ['feipan', '飞盘的半句'],
    ['zhuanpan', '转盘的半句'],
  ] as const) {
    await apply('qimen.defaultDish', dish);
    expect(await note.inputValue()).toBe('下一局的半句');
    await button('上一局').click();
    await expect.poll(() => note.inputValue()).toBe(saved);
    await button('下一局').click();
    await expect.poll(() => note.inputValue()).toBe('下一局的半句');
  }
  await button('上一局').click();
  await apply('qimen.zishi', 'nextDay');
  expect(await note.inputValue()).toBe('转盘的半句');
});

test('a case opens with the rules that it was saved with', async () => {
  await setSetting(page, 'qimen.zhuanpan.centerGong', 'gen8');
  await setSetting(page, 'qimen.defaultDish', 'feipan');
  const board = await palaces();
  await page.getByRole('button', { name: /^关闭奇门/ }).click();
  await restart();

  await page.getByText('已存奇门案例（1）').waitFor();
  await page.getByText('城南铺面').click();
  await expect.poll(palaces).toEqual(board);
  expect(await tabName()).toBe('城南铺面');
  expect(await saveMark().textContent()).toBe('已存');
});

test('the page says where the cases are that it does not list', async () => {
  await page.getByRole('button', { name: /^关闭城南铺面/ }).click();
  const others = page.getByText('只列最近 50 条，更早的请到档案库的「测卦」里找');
  const save = (count: number) =>
    page.evaluate(async (copies) => {
      const [last] = await desk.qimen.listCases();
      const saved = (await desk.qimen.getCase(last!.uid))!;
      for (let n = 0; n < copies; n++) await desk.qimen.saveCase({ ...saved, uid: undefined });
    }, count);
  await save(49);
  await page.getByText('已存奇门案例（50）').waitFor();
  expect(await others.count()).toBe(0);
  await save(1);
  await others.waitFor();
  expect(await page.locator('.archive-list h2').textContent()).toBe('已存奇门案例（50）');
});

test('the present moment stays the same when it is shown in the lunar calendar', async () => {
  await button('添加一个奇门盘').click();
  const dialog = page.getByRole('dialog', { name: '添加奇门盘' });
  const today = await page.evaluate(() => new Date().toLocaleDateString('sv'));
  await dialog.getByRole('tab', { name: '农历' }).click();
  await button('创建页签').click();
  await page.locator('.statusbar', { hasText: today }).waitFor();
});

test('a half-written note stays beside its hour when the case is saved with another one', async () => {
  const apply = async (dish: string) => {
    await setSetting(page, 'qimen.defaultDish', dish);
    await page.getByRole('button', { name: /^应用设置（取局口径已变更）/ }).click();
  };
  await setSetting(page, 'qimen.defaultDish', 'zhuanpan');
  await setSetting(page, 'qimen.dock', 'notes');
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.addQimenTab({ askTime: '2026-02-11 10:30' }));
  await saveMark().click();
  await page.getByRole('dialog').getByRole('button', { name: '保存案例' }).click();
  await expect.poll(() => saveMark().textContent()).toBe('已存');
  await apply('feipan');
  const note = page.getByLabel('批注', { exact: true });
  await note.fill('前一局的半句');
  await button('下一局').click();
  await saveMark().click();
  await button('确定').click();
  await page.getByText('已更新案例').waitFor();
  await page.keyboard.press('Enter');
  await expect.poll(() => saveMark().textContent()).toBe('已存');
  await button('上一局').click();
  for (const dish of ['zhuanpan', 'feipan']) {
    await apply(dish);
    await expect.poll(() => note.inputValue()).toBe('前一局的半句');
  }
});
