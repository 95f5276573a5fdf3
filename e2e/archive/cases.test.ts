/*
 * Drives the list of cases in the Library, its categories and the dialog that saves a case, as a
 * user would. Where a test needs a change from elsewhere, it calls `desk` in the page, as another
 * window could, or opens the database file directly. The figures in the tests follow from the
 * filling: 15 cases of each kind make 30, with 6 in each category and 20 on the first page. Many
 * checks poll, because the page shows a change some time after the click that causes it.
 */
import path from 'node:path';
import Database from 'better-sqlite3';
import { expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { fillCases } from '../harness/caseData';
import { app, page, restart, startForFile } from '../harness/forFile';

startForFile({
  // Each kind has three cases under each of 财运, 感情, 事业, 其他 and 未分类.
  fill: (userData) => fillCases(userData, 15),
  open: openCases,
});

/**
 * Used for the first opening and again by tests that have left the Library. It returns only when a
 * row is there, so it would time out on an empty list.
 */
async function openCases() {
  await page.getByTitle('档案库').click();
  await page.getByRole('tab', { name: '测卦' }).click();
  await rows().first().waitFor();
}

const rows = () => page.locator('tbody > tr');
const dialog = () => page.getByRole('dialog');
const button = (name: string) => page.getByRole('button', { name, exact: true });
const chips = () => page.getByRole('group', { name: '分类' });
/**
 * A chip also contains its count, so the exact name is looked for in an element inside it and not
 * in the chip's whole text.
 */
const chip = (name: string) =>
  chips().locator('.chip', { has: page.getByText(name, { exact: true }) });
const countOf = async (name: string) =>
  Number(await chip(name).locator('.chip-count').textContent());
/**
 * `exact` compares an element's whole text: 共 3 条 does not match 共 3 条（六爻 3 · 奇门 3）, so this waits
 * for a list without that addition.
 */
const shown = (count: number) => page.getByText(`共 ${count} 条`, { exact: true }).waitFor();

test('cases of both kinds are in one list, filtered by category, kind and keyword', async () => {
  await page.getByText('第 1/2 页 · 共 30 条').waitFor();
  const times = await rows().locator('td:nth-child(4)').allTextContents();
  // The newest case comes first. The times are compared as text, which is their order in time only
  // while the larger units are written first.
  expect(times).toEqual(times.toSorted().toReversed());
  // The kinds alternate only if both are sorted together by time. Listed one after the other, the
  // first 15 rows would be of the same kind.
  expect(await rows().locator('.cases-kind').allTextContents()).toEqual(
    Array.from({ length: 20 }, (_, at) => (at % 2 ? '奇门' : '六爻')),
  );

  await chip('感情').click();
  await shown(6);
  await page.getByLabel('案例类型').selectOption('qimen');
  await page.getByText('共 3 条（六爻 3 · 奇门 3）').waitFor();
  // The counts include both kinds, even while the list shows only one.
  expect(await countOf('感情')).toBe(6);
  await page.getByRole('searchbox').fill('没有这样的事');
  await page.keyboard.press('Enter');
  await page.getByText('没有匹配的案例').waitFor();
  // This empties only the keyword. The three qimen cases of 感情 come back, so the category and the
  // kind still apply.
  await button('重置').click();
  await page.getByText('共 3 条（').waitFor();
  await page.getByLabel('案例类型').selectOption('all');
  await chip('全部案例').click();
  await shown(30);
  await page.getByRole('searchbox').fill('這筆生意');
  await page.keyboard.press('Enter');
  await shown(6);
  await button('重置').click();
  await shown(30);
});

test('cases selected on two pages get a category, those that a search hides do not', async () => {
  const pick = (nth: number) => rows().nth(nth).getByRole('checkbox').check();
  for (const nth of [0, 1]) await pick(nth);
  await button('下一页 ›').click();
  // The second page has the last 10 of the 30 cases, so index 9 is its last row. The count of 3
  // below shows that the selection on the first page is kept.
  await pick(9);
  await page.getByText('已选 3 条案例').waitFor();
  await page.getByLabel('批量分类').selectOption('寻人失物');
  await button('设为该分类').click();
  await expect.poll(() => countOf('寻人失物')).toBe(3);
  // Once the category is set, the selection is empty again and its button disappears.
  await expect.poll(() => button('清空选择').count()).toBe(0);

  await chip('寻人失物').click();
  await shown(3);
  for (const nth of [0, 1, 2]) await pick(nth);
  // Only one of the three selected cases matches. Clearing the category therefore changes that one
  // and leaves two selected but hidden; after the reset these two are listed, and the second
  // clearing brings the count to 0.
  await page.getByRole('searchbox').fill('测1');
  await button('搜索').click();
  await page.getByText('已选 3 条案例（当前列表中 1 条）').waitFor();
  await button('清除分类').click();
  await page.getByText('已选 2 条案例').waitFor();
  await button('重置').click();
  await shown(2);
  await button('清除分类').click();
  await expect.poll(() => countOf('寻人失物')).toBe(0);
  await chip('全部案例').click();
});

test('renaming a category moves its cases to the new name', async () => {
  await chip('事业').click();
  await shown(6);
  await button('管理分类').click();
  // One character more than the 32 that are allowed, so the dialog must refuse it and tell the
  // length.
  await dialog().getByLabel('新分类名').fill('字'.repeat(33));
  await page.keyboard.press('Enter');
  await dialog().getByText('分类名最多 32 字（当前 33 字）').waitFor();

  const line = dialog().getByRole('listitem').filter({ hasText: '事业' });
  await line.getByRole('button', { name: '改名' }).click();
  // Escape ends the renaming, and does not close the dialog.
  await page.keyboard.press('Escape');
  await line.getByRole('button', { name: '改名' }).click();
  await page.keyboard.type('工作');
  await page.keyboard.press('Enter');
  await page.getByText('「事业」下有 6 条案例，改名后这些案例会一并改为「工作」').waitFor();
  // The question appears while the dialog of the categories is still open, so there may be several
  // buttons of this name; the last one in the document is taken.
  await button('确定').last().click();
  await dialog().getByText('已改名：「事业」→「工作」，6 条案例已一并更新').waitFor();
  await page.keyboard.press('Escape');
  await expect.poll(() => dialog().count()).toBe(0);
  // The filter and the field in each row have the new name, too.
  expect(await chip('工作').getAttribute('aria-pressed')).toBe('true');
  await shown(6);
  // The elements are typed as HTML or SVG ones, which need not have a value; the `in` check
  // narrows the type before `value` is read.
  const choices = () =>
    rows()
      .locator('select')
      .evaluateAll((all) => all.map((one) => 'value' in one && one.value));
  await expect.poll(choices).toEqual(Array.from({ length: 6 }, () => '工作'));
});

test('the order of the categories and the chosen one survive a restart, 未分类 does not', async () => {
  const names = () => chips().locator('.chip-own .chip-name').allTextContents();
  const own = (name: string) => chips().locator('.chip-own', { hasText: name });
  await own('其他').dragTo(own('感情'));
  const order = await names();
  expect(order.slice(0, 2)).toEqual(['其他', '感情']);
  await chip('感情').click();
  await shown(6);
  await chip('未分类').click();
  await expect.poll(() => chip('未分类').getAttribute('aria-pressed')).toBe('true');
  const stored = () =>
    page.evaluate(async () => (await desk.caseCategory.list()).map(({ name }) => name));
  // The chips may show the new order before it is stored. The test waits for the stored list,
  // since a restart before that could lose the order.
  await expect.poll(stored).toEqual(order);
  await restart();
  await expect.poll(names).toEqual(order);
  // 未分类 was chosen after 感情, yet 感情 is back: choosing 未分类 did not replace the remembered category.
  expect(await chip('感情').getAttribute('aria-pressed')).toBe('true');
  await shown(6);
});

test('deleting a category keeps its cases, and 其他 cannot be deleted', async () => {
  const remove = async (name: string) => {
    const own = chips().locator('.chip-own', { hasText: name });
    await own.hover();
    await own.getByTitle('删除分类').click();
  };
  await remove('其他');
  await dialog().getByText('「其他」是兜底分类，不能删除').waitFor();
  await button('确定').click();
  // Counted beforehand, so that the check at the end needs only the difference: the 6 cases of 感情
  // and the one that is moved there from 其他 make 7.
  const unfiled = await countOf('未分类');
  // The category is deleted while the list is filtered by it. The 30 cases at the end show that
  // the filter falls back to the whole list.
  await chip('感情').click();
  await remove('感情');
  await dialog().getByText('「感情」下有 6 条案例，删除后这些案例会变为「未分类」').waitFor();
  // If another window files a case there meanwhile, the question is asked again.
  await page.evaluate(async () => {
    const [other] = await desk.liuyao.listCases(null, '其他');
    await desk.liuyao.setCaseCategory(other!.uid, '感情');
  });
  await button('确定').click();
  await dialog().getByText('「感情」下有 7 条案例').waitFor();
  await button('确定').click();
  await expect.poll(() => countOf('未分类')).toBe(unfiled + 7);
  await shown(30);
});

test('a qimen case opens under its title with the rules it was cast with', async () => {
  // The default is changed after the case was cast, and the restart makes the application begin
  // with it. The board must still say 转盘, because an opened case keeps its own rules.
  await page.evaluate(() => desk.db.setSetting('qimen.defaultDish', 'FEIPAN'));
  await restart();
  await chip('全部案例').click();
  // Reading the text and the double click fail if several rows match, so only one listed case may
  // have this number in its text.
  const row = rows().filter({ hasText: '（2）' });
  const title = await row.locator('.cases-name').textContent();
  await row.dblclick();
  const main = page.getByRole('main', { name: '奇门' });
  await main.getByText('时家 · 转盘').waitFor();
  await page.locator('.tabbar').getByText(title!).waitFor();

  // When the case is deleted, its open board stays and counts as unsaved.
  await page.locator('.tabbar').getByText('已存', { exact: true }).waitFor();
  await openCases();
  await row.getByRole('button', { name: '删除' }).click();
  await button('确定').click();
  await expect.poll(() => row.count()).toBe(0);
  await page.getByTitle(/^排盘/).click();
  await button('奇门遁甲').click();
  // Without `exact`, 存 would also be found in 已存, and the check would pass for a board that still
  // counts as saved.
  await page.locator('.tabbar').getByText('存', { exact: true }).waitFor();
});

test('a failed save loses nothing that was typed, and a saved case can be updated', async () => {
  await (
    await appOf(page)
  ).evaluate(({ actions }) => {
    // The fixed time gives the same board in every run.
    actions.addQimenTab({ askTime: '2026-06-21 12:00' });
    actions.setPage('qimen');
  });
  const db = new Database(path.join(app.userData, 'tarnel.db'));
  // The trigger is added through a second connection while the application runs. Inserts into this
  // table then fail with the given message, but a new category can still be saved.
  db.exec(`create trigger refuse before insert on user_qimen_info
    begin select raise(abort, '磁盘已满'); end`);
  await button('保存案例').click();
  const field = (name: string) => dialog().getByLabel(name, { exact: true });
  await field('所问之事').fill('签约');
  expect(await field('标题').inputValue()).toMatch(/^奇门 · 签约 · /);
  await field('标题').fill('与甲方签约');
  // The title was first made from the question. After it has been typed by hand, a change of the
  // question must leave it alone, which is checked after the failed save.
  await field('所问之事').fill('签约能成吗');
  await button('＋新建分类').click();
  await page.keyboard.type('合同');
  await page.keyboard.press('Enter');
  await dialog().getByText('已选中「合同」').waitFor();
  // Looked for inside the dialog, because the page behind it has a button of the same name.
  await dialog().getByRole('button', { name: '保存案例' }).click();
  await dialog()
    .getByText(/^保存失败：.*磁盘已满/)
    .waitFor();
  db.exec('drop trigger refuse');
  db.close();
  expect(await field('标题').inputValue()).toBe('与甲方签约');
  // The second attempt uses the same open dialog without typing anything again, so it succeeds
  // only with what the failed one has kept.
  await dialog().getByRole('button', { name: '保存案例' }).click();
  await expect.poll(() => dialog().count()).toBe(0);

  await button('保存案例').click();
  expect([await field('标题').inputValue(), await field('分类').inputValue()]).toEqual([
    '与甲方签约',
    '合同',
  ]);
  await field('说明').fill('值符生日干');
  // A click beside the dialog must not close it.
  await page.mouse.click(5, 300);
  // The last choice counts. A new category is saved even if its own 确定 was not pressed.
  await button('＋新建分类').click();
  await page.keyboard.type('新客户');
  await field('分类').selectOption('其他');
  await button('＋新建分类').click();
  await page.keyboard.type('老客户');
  // Another window renames the category that was chosen before.
  await page.evaluate(async () => {
    const rows = await desk.caseCategory.list();
    await desk.caseCategory.rename(rows.find(({ name }) => name === '其他')!.id, '杂项');
  });
  // The field follows the new name of the category chosen before, while the typed 老客户 is still
  // waiting; the case is then found under 老客户.
  await expect.poll(() => field('分类').inputValue()).toBe('杂项');
  await dialog().getByRole('button', { name: '更新案例' }).click();
  await expect.poll(() => dialog().count()).toBe(0);
  const saved = await page.evaluate(() => desk.qimen.listCases(null, '老客户'));
  expect(saved.map(({ title, question, description }) => [title, question, description])).toEqual([
    ['与甲方签约', '签约能成吗', '值符生日干'],
  ]);

  // What another window changes while the dialog is open stays, unless it is changed here, too.
  await button('保存案例').click();
  await field('说明').fill('应在午日');
  // The dialog was opened with 老客户 and only its description is edited. If saving wrote back all
  // its fields, 老客户 would replace 合同 here.
  await page.evaluate((uid) => desk.qimen.setCaseCategory(uid, '合同'), saved[0]!.uid);
  await dialog().getByRole('button', { name: '更新案例' }).click();
  await expect.poll(() => dialog().count()).toBe(0);
  const updated = await page.evaluate((uid) => desk.qimen.getCase(uid), saved[0]!.uid);
  expect([updated?.category, updated?.description]).toEqual(['合同', '应在午日']);

  // Both kinds share their categories, and a six-line case opens as it was cast.
  await openCases();
  const gua = rows().filter({ hasText: '六爻' }).first();
  // The third cell names the hexagram and, after an arrow, the one it changes to. Without an arrow
  // the split returns the whole text, so the first part is the right one in both cases.
  const [name] = (await gua.locator('td').nth(2).textContent())!.split(' → ');
  await gua.getByRole('button', { name: '打开' }).click();
  const main = page.getByRole('main', { name: '六爻' });
  await main.getByText(name!).first().waitFor();
  expect(await main.locator('option', { hasText: '合同' }).count()).toBe(1);
});
