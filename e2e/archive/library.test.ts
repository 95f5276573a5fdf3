/*
 * Works through the library with ten thousand made-up persons: searching, sorting, paging, column
 * widths, menus, groups, notes and export, and also what is shown when the database file is gone.
 * The fill hook gives certain persons special names and dates that the tests look for later. All
 * tests use the same page, so those that change the window size, the font scale or the place of
 * the file undo it themselves. Changes to the archive stay: the group test deletes a group with
 * its persons, and later tests must not count on the full number.
 */
import { readFileSync, renameSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { fillArchive, madeUpPersons } from '../harness/archiveData';
import { app, page, startForFile } from '../harness/forFile';
import { setSetting } from '../harness/openChart';

/**
 * At the usual 20 rows a page this makes the 500 pages that the first test expects.
 */
const PERSONS = 10_000;

startForFile({
  fill(userData) {
    const persons = madeUpPersons(PERSONS);
    // No other name contains 叁, so a search finds these three.
    ['张叁', '阿叁', '李叁'].forEach((name, n) => Object.assign(persons[7000 + n]!, { name }));
    // Without a birth date there is no 命宫.
    for (const person of persons.slice(8000, 8100)) person.bornDate = '';
    // The longest date, and a name with a double surname.
    const born = { bornDate: '2020-04-10 08:07', dateType: 'CN', monthType: 'RUN' };
    // The test of the smallest window expects this person in the first row and measures the width
    // of date and name there.
    Object.assign(persons[0]!, { name: '司马相如', ...born });
    fillArchive(userData, persons);
  },
});
beforeEach(async () => {
  // The detour over another page makes the library open anew. The first test leaves it sorted by
  // 命宫 with 100 rows a page, while others count on 司马相如 in the first row.
  await page.getByTitle('最近打开').click();
  await page.getByTitle('档案库').click();
  await rows().first().waitFor();
});

async function openSystem(name: string) {
  await page.getByTitle(/^排盘/).click();
  await page.getByRole('button', { name, exact: true }).click();
}
const rows = () => page.locator('tbody > tr');
const search = () => page.getByRole('searchbox');
const head = (name: string) => page.getByRole('columnheader', { name });
/** The first cell of a row holds its check box. */
const column = async (index: number) =>
  rows().evaluateAll((all, place) => all.map((row) => row.children[place + 1]?.textContent), index);
/**
 * Counted from 姓名 as 0, without the check box, so 命宫 is the seventh cell of the row.
 */
const MING = 5;

test('ten thousand persons are searched, sorted and paged through', async () => {
  await page.getByText(`共 ${PERSONS} 条 · 第 1/500 页`).waitFor();
  await search().fill('叁');
  await head('姓名').getByRole('button').click();
  // The names are sorted by their sound: a, li, zhang. By character code the order would be the
  // reverse. The cell has one more character in front of the name, which slice removes.
  expect((await column(0)).map((name) => name?.slice(1))).toEqual(['阿叁', '李叁', '张叁']);
  // Escape cancels the letters of an input method, but keeps the word before them.
  await search().focus();
  const typing = await page.context().newCDPSession(page);
  const compose = (text: string, end = text.length) =>
    typing.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end });
  await compose('li');
  // Key code 229 tells the page that an input method is handling the key.
  const escape = { key: 'Escape', windowsVirtualKeyCode: 229 };
  await typing.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...escape });
  await compose('');
  expect(await search().inputValue()).toBe('叁');

  await search().fill('');
  // The set shrinks to one entry only when each row on the page has the same 命宫.
  const shows = (branch: string) =>
    expect.poll(async () => [...new Set(await column(MING))]).toEqual([branch]);
  // Branches are sorted by sound as well: 辰 (chen) comes first and 子 (zi) last.
  await head('命宫').getByRole('button').click();
  await shows('辰');
  await page.getByRole('button', { name: '500' }).click();
  // The hundred persons without a birth date fill the last five pages.
  await shows('—');
  await head('命宫').getByRole('button').click();
  // Sorting again leads from the last page back to the first, where the descending order begins
  // with 子.
  await shows('子');
  // A number beyond the end goes to the last page instead of being refused.
  await page.getByLabel('跳至').fill('9999');
  await page.keyboard.press('Enter');
  await page.getByText('第 500/500 页').waitFor();
  // Persons without a 命宫 stay at the end in descending order too, so reversing the whole list
  // would be wrong.
  await shows('—');
  await page.getByLabel('每页条数').selectOption('100');
  expect(await rows().count()).toBe(100);
});

test('the columns fill the table, and resizing one does not change the others', async () => {
  const widths = () =>
    page.locator('th').evaluateAll((all) => all.map((cell) => (cell as HTMLElement).offsetWidth));
  // The client width leaves out a vertical scroll bar, so 0 means that the table ends exactly
  // where the bar or the edge begins.
  const spare = () =>
    page
      .locator('table')
      .evaluate((table: HTMLElement) => table.parentElement!.clientWidth - table.offsetWidth);
  // In the lower window the rows scroll.
  await page.setViewportSize({ width: 1460, height: 700 });
  await expect.poll(spare).toBe(0);
  await page.setViewportSize({ width: 1460, height: 905 });
  await expect.poll(spare).toBe(0);
  const before = await widths();
  // The last header has no width here, so the other columns fill the table by themselves.
  expect(before.at(-1)).toBe(0);
  const { x, y, width } = (await head('性别').boundingBox())!;
  // Takes hold three pixels inside the right edge of 性别. The way from there to 37 pixels beyond
  // the edge is 40 pixels.
  await page.mouse.move(x + width - 3, y + 8);
  await page.mouse.down();
  await page.mouse.move(x + width + 37, y + 8, { steps: 3 });
  await page.mouse.up();
  // 性别 is the third header after the check box and 姓名, hence index 2. All the others have to keep
  // their widths.
  await expect.poll(widths).toEqual(before.with(2, before[2]! + 40));
});

test('in the smallest window name, hour of birth and all links of a person are whole', async () => {
  await page.setViewportSize({ width: 1024, height: 700 });
  await page.getByTitle('展开菜单').click();
  await page.evaluate(async () => {
    // Twelve notes make the link read 批注(12), which needs more room than a single digit.
    for (let n = 0; n < 12; n++) await desk.db.saveNote('u_0', `${n}`);
  });
  await page.getByText('批注(12)').waitFor();
  for (const size of ['100', '115', '150']) {
    await setSetting(page, 'app.fontScale', size);
    const [born, links] = await rows()
      .first()
      .locator('td:nth-child(4), .persons-ops')
      .evaluateAll((cells) =>
        cells.map((cell) => {
          const { left, right } = cell.getBoundingClientRect();
          // The content is wider than its cell when this difference is above 0.
          return { left, right, cut: cell.scrollWidth - cell.clientWidth };
        }),
      );
    // The size is compared along with the values so that a failure tells at which font scale it
    // happened.
    expect([size, born!.cut, links!.cut]).toEqual([size, 0, 0]);
    expect(born!.right).toBeLessThanOrEqual(links!.left);
    // The text is wider than its element if it ends with an ellipsis.
    const spare = await rows()
      .first()
      .getByText('司马相如')
      .evaluate((name) => {
        // A range measures the text itself, whereas the box of the element stays narrow when the
        // text is cut off.
        const text = document.createRange();
        text.selectNodeContents(name);
        return name.getBoundingClientRect().width - text.getBoundingClientRect().width;
      });
    expect(spare).toBeGreaterThanOrEqual(0);
  }
  await setSetting(page, 'app.fontScale', '100');
  await page.getByTitle('收起菜单').click();
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('a bar on 首页 opens the Library filtered by its branch', async () => {
  await page.getByTitle('首页').click();
  const bar = page.getByTitle('查看命宫在午的命盘');
  // The bar shows the branch and the number together. What remains is the number that the filtered
  // list has to repeat.
  const count = (await bar.textContent())?.replace('午', '');
  await bar.click();
  await page.getByText(`命宫在 午${count} 人`).waitFor();
  expect(await page.getByLabel('命宫').inputValue()).toBe('午');
  expect(new Set(await column(MING))).toEqual(new Set(['午']));
  await page.getByTitle('清除过滤').click();
  await page.getByText(`共 ${PERSONS} 条`).waitFor();
});

test('in the smallest window 最近命盘 is on the first screen of 首页', async () => {
  await page.setViewportSize({ width: 1024, height: 700 });
  await page.getByTitle('首页').click();
  const { y } = (await page.getByRole('heading', { name: '最近命盘' }).boundingBox())!;
  // In a window 700 pixels high this leaves at least 100 pixels below the top of the heading.
  expect(y).toBeLessThan(600);
  await page.setViewportSize({ width: 1460, height: 905 });
});

test('the menu 打开方式 fits the window, works by keyboard and keeps the default', async () => {
  const menu = page.getByRole('menu', { name: '打开方式' });
  const tabs = async () => {
    // Read from the state of the app, because the tab bar does not show the short names of the
    // systems.
    const { tabs: open } = await (await appOf(page)).evaluate(({ store }) => store.get());
    return open.map(({ shushu }) => shushu).join();
  };
  const last = (await rows().last().boundingBox())!;
  // The lower right corner of the last row leaves the menu the least room, so it has to move to
  // stay inside the window.
  await page.mouse.click(last.x + last.width - 4, last.y + 4, { button: 'right' });
  const { x, y, width, height } = (await menu.boundingBox())!;
  const [right, bottom] = await page.evaluate(() => [innerWidth, innerHeight] as const);
  // The smallest of the four distances to the edges has to be at least eight pixels.
  expect(Math.min(x, y, right - x - width, bottom - y - height)).toBeGreaterThanOrEqual(8);
  await page.keyboard.press('Escape');
  expect(await menu.count()).toBe(0);

  // The keys select the first row, open its menu and move up to the last choice.
  await search().focus();
  for (const key of ['ArrowDown', 'Shift+F10', 'ArrowUp']) await page.keyboard.press(key);
  const items = menu.getByRole('menuitemradio');
  expect(await items.allTextContents()).toEqual(['紫微盘默认', '八字盘', '紫微+八字']);
  await page.keyboard.press('Enter');
  await page.locator('.mp-center-data').waitFor();
  // The last choice opens both charts. No other tab may be open at this point.
  expect(await tabs()).toBe('ziwei,char8');

  await page.getByTitle('档案库').click();
  await rows().first().click({ button: 'right' });
  // Although the combined choice was used last, 默认 still stands at 紫微盘. With both charts open, the
  // combined choice counts as open too.
  expect(await items.allTextContents()).toEqual([
    '紫微盘默认已打开',
    '八字盘已打开',
    '紫微+八字已打开',
  ]);
  await page.mouse.click(5, 5);
  expect(await menu.count()).toBe(0);
});

test('the empty workspace lists all persons, but renders only those in view', async () => {
  // Without a saved session the reload starts with no open tabs, and choosing a system then shows
  // the list of persons.
  await page.evaluate(() => localStorage.setItem('vdl.session.v1', 'null'));
  await page.reload();
  await openSystem('八字命理');
  const list = page.getByRole('listbox', { name: '已存命盘档案' });
  await page.getByText(`已存命盘档案（${PERSONS}）`).waitFor();
  expect(await list.getByRole('option').count()).toBeLessThan(60);
  await list.focus();
  await page.keyboard.press('End');
  const last = list.getByRole('option', { selected: true });
  // The page holds fewer than 60 options, so the position among all persons can only be read from
  // this attribute.
  expect(await last.getAttribute('aria-posinset')).toBe(String(PERSONS));
  // Read before Enter, which replaces the list with the chart.
  const name = await last.locator('.archive-title').textContent();
  await page.keyboard.press('Enter');
  // The person opens as 八字, which was chosen in the sidebar, and not as the default.
  await page.locator('.tabbar').getByText('八字').waitFor();
  await page.locator('.tabbar').getByText(name!).waitFor();
});

test('groups are sorted by dragging, and deleted with their persons after a warning', async () => {
  const groups = page.getByRole('group', { name: '分组' });
  const names = () => groups.locator('.chip-own .chip-name').allTextContents();
  const group = (name: string) => groups.locator('.chip-own', { hasText: name });
  await expect.poll(names).toEqual(['家人', '朋友', '客户', '案例', '名人']);
  // The dragged group takes the place of the one it is dropped on, and 朋友 and those after it move
  // back by one.
  await group('名人').dragTo(group('朋友'));
  const ordered = ['家人', '名人', '朋友', '客户', '案例'];
  expect(await names()).toEqual(ordered);
  // The chips could be in order just on the screen, so the stored order is compared as well.
  const stored = await page.evaluate(() => desk.db.listGroups());
  expect(stored.map(({ groupName }) => groupName)).toEqual(ordered);

  await group('名人').click();
  await rows().first().dblclick();
  const save = page.getByRole('button', { name: '存', exact: true });
  await page.locator('.mp-center-data').waitFor();
  // The chart of a stored person has nothing to save. The button appears only after the person has
  // been deleted, as checked at the end.
  expect(await save.count()).toBe(0);
  await page.getByTitle('档案库').click();
  const count = Number(await group('名人').locator('.chip-count').textContent());
  await group('名人').hover();
  await group('名人').getByTitle('删除分组').click();
  await page.getByText(`内有 ${count} 张命盘，删除分组后组内所有命盘数据都会被删除`).waitFor();
  // A sync or another window may add persons while the question is open.
  await page.evaluate(async () => {
    const { id } = (await desk.db.listGroups()).find(({ groupName }) => groupName === '名人')!;
    await desk.db.addPerson({ name: '新', gender: 1, bornDate: '1990-01-05 08:30', groupId: id });
  });
  // The open question has to count again, or it would announce one person fewer than it deletes.
  await page.getByText(`内有 ${count + 1} 张命盘`).waitFor();
  // The second click must not open a person who is listed behind the dialog.
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).dblclick();
  // The person added meanwhile was deleted with the group, so it cancels out: 10001 less count + 1
  // is 10000 less count.
  await page.getByText(`共 ${PERSONS - count} 条`).waitFor();
  expect(await names()).toEqual(['家人', '朋友', '客户', '案例']);
  // The open chart of a deleted person counts as unsaved.
  await openSystem('紫微斗数');
  await save.first().waitFor();
});

test('the list loads while the archive is being written', async () => {
  await page.getByTitle('最近打开').click();
  // Not awaited yet, so that the writing goes on while the library is opened below.
  const writing = page.evaluate(async () => {
    // Stops at the first row of the list, or after 5000 writes, so that a list that never loads
    // makes the test fail instead of hang.
    for (let n = 0; !document.querySelector('tbody > tr') && n < 5000; n++)
      await desk.db.updatePersonBazi('u_1', `甲子乙丑丙寅丁${'卯巳'[n % 2]}`);
    return document.querySelector('tbody > tr') !== null;
  });
  await page.getByTitle('档案库').click();
  expect(await writing).toBe(true);
});

test('deleting a person by keyboard moves the focus to the next one', async () => {
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  // The keys below delete the second row, so the third is the one that should get the focus.
  const [, , next] = await rows().allTextContents();
  await search().focus();
  for (const key of ['ArrowDown', 'ArrowDown', 'Tab', 'Tab', 'Tab', 'Enter'])
    await page.keyboard.press(key);
  await page.getByRole('dialog', { name: '删除确认' }).waitFor();
  // The focus starts on 取消, so that a second Enter pressed by mistake does not delete anybody. Tab
  // is needed to reach the other button.
  expect(await focused()).toBe('取消');
  for (const key of ['Tab', 'Enter']) await page.keyboard.press(key);
  await expect.poll(focused).toBe(next);
});

// Windows doesn't allow renaming an open file.
test.skipIf(process.platform === 'win32')(
  'a person who cannot be deleted stays in the list',
  async () => {
    const file = path.join(app.userData, 'tarnel.db');
    const listed = await rows().allTextContents();
    // Outside Windows an open file stays usable under its new name. The deletion could therefore
    // succeed unnoticed in the moved file unless the app checks that the file is still in its
    // place.
    renameSync(file, `${file}.away`);
    await rows().first().getByRole('button', { name: '删除' }).click();
    await page.getByRole('dialog').getByRole('button', { name: '删除', exact: true }).click();
    await page.getByText('命盘删除失败：数据库文件已不在原处').waitFor();
    expect(await rows().allTextContents()).toEqual(listed);
    // The file has to be back before the next test, which reads the same archive.
    renameSync(`${file}.away`, file);
    await page.getByRole('button', { name: '确定', exact: true }).click();
  },
);

// Windows doesn't allow renaming an open file.
test.skipIf(process.platform === 'win32')(
  'an archive that cannot be read does not look like an empty one',
  async () => {
    const file = path.join(app.userData, 'tarnel.db');
    renameSync(file, `${file}.away`);
    await page.getByTitle('首页').click();
    await page.getByText('读取档案失败：数据库文件已不在原处').waitFor();
    // A total of 0 would make the user believe that all persons are lost, so the figures are left
    // out altogether.
    expect(await page.getByText('命盘总数').count()).toBe(0);
    renameSync(`${file}.away`, file);
    // Trying again has to work without a restart once the file is back.
    await page.getByRole('button', { name: '重试' }).click();
    await page.getByText('命盘总数').waitFor();
  },
);

test('a note for a person who is deleted meanwhile is not saved, and its text stays', async () => {
  await page.evaluate(async () => {
    const { uid } = await desk.db.addPerson({
      name: '将去',
      gender: 1,
      bornDate: '1990-01-05 08:30',
    });
    // One earlier note gives the link its text 批注(1), by which it is opened below.
    await desk.db.saveNote(uid, '旧');
  });
  await rows().filter({ hasText: '将去' }).getByText('批注(1)').click();
  const note = page.getByLabel('批注', { exact: true });
  await note.fill('写了很久');
  await page.evaluate(async () => {
    // Looked up again by name, because the uid from the first call was not handed back to the
    // test.
    const { uid } = (await desk.db.listPersons()).find(({ name }) => name === '将去')!;
    await desk.db.deletePerson(uid);
  });
  await page.getByText('这份档案已不存在').waitFor();
  await page.getByRole('button', { name: '添加批注' }).click();
  const told = page.getByRole('dialog').filter({ hasText: '批注无法保存' });
  await told.getByRole('button', { name: '确定' }).click();
  // The text was never stored, so the field is the only place where it still exists.
  expect(await note.inputValue()).toBe('写了很久');
});

test('an eleventh group is refused, and the export contains all persons', async () => {
  await page.evaluate(async () => {
    // Fills up to ten groups however many there are. With four left, n runs from 4 to 9, and the
    // last new group is 第9组 in any case.
    for (let n = (await desk.db.listGroups()).length; n < 10; n++)
      await desk.db.addGroup(`第${n}组`);
  });
  // The list is updated after changes that were not made in it.
  await page.getByRole('group', { name: '分组' }).getByText('第9组').waitFor();
  const dialog = page.getByRole('dialog');
  await page.getByRole('button', { name: '＋ 新建分组' }).click();
  // Typed without a click, so the dialog has to put the focus into the name field by itself.
  await page.keyboard.type('学员');
  await page.keyboard.press('Enter');
  await dialog.getByText('最多创建 10 个分组').waitFor();
  await dialog.getByRole('button', { name: '取消' }).click();

  const file = path.join(app.userData, 'all.csv');
  // The answer has to be ready before the click, because the file box is not part of the page and
  // cannot be operated from there.
  app.boxes.answer('saveFile', file);
  await page.getByRole('button', { name: '导出' }).click();
  const told = await dialog.locator('p').first().textContent();
  const lines = readFileSync(file, 'utf8').trim().split('\n');
  // The first line holds the column titles, so it is not counted as a person.
  expect(told).toBe(`导出成功：共 ${lines.length - 1} 条命盘，已保存到 ${file}`);
  // Far more than one page of the list, so the export cannot be limited to the rows on show.
  expect(lines.length).toBeGreaterThan(5000);
});
