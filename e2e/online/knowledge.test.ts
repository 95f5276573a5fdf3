/*
 * Drives the knowledge pages against the test service: packs are downloaded, updated and
 * uninstalled, favourites and notes are kept, and a chart's pop-up quotes an entry pack. Most
 * steps use the page as a user would, while `desk` calls prepare data or read results, and
 * publishPack changes what the service offers. The tests share one application and its stored
 * data. The update test needs version 1.0 and the page as the checksum test leaves them, and the
 * favourites test goes on from that same page.
 */
import { copyFileSync, existsSync, statSync } from 'node:fs';
import path from 'node:path';
import Database from 'better-sqlite3';
import { expect, test } from 'vitest';
import { packContentOf } from '../../service/content';
import { publishPack } from '../../service/packs';
import { signIn } from '../harness';
import { app, page, restart, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';
import { openChart, setSetting } from '../harness/openChart';

/**
 * `as const` keeps the route a literal type; without it the type would widen to string.
 */
const PACK_FILE = { route: 'GET /knowledge/books/{packId}/{fileName}' } as const;

startForFile({ online: true, begin: () => signIn(page, service) });

/**
 * Goes by way of the home page, so that opening `kb` is a change of page even when it is open
 * already.
 */
async function openKnowledge(): Promise<void> {
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('home'));
  await state.evaluate(({ actions }) => actions.setPage('kb'));
  await page.getByRole('heading', { name: '知识库' }).waitFor();
}

/**
 * Without `exact`, a string matches any part of a name: '更新' also finds '检查更新' and '更新内容包'. That
 * is why some calls below add first() or last().
 */
const button = (name: string | RegExp) => page.getByRole('button', { name });
const tab = (name: string) => page.getByRole('tab', { name }).click();
const pick = (pack: string) => page.getByTitle(pack, { exact: true }).click();
const box = () => page.locator('dialog .msg-text');
const close = () => button('确定').click();

test('a download continues after a crash, and the book can be read offline', async () => {
  await openKnowledge();
  await pick('九宫八卦图说');
  // The service stops after 15,000 bytes, which leaves a partial file of a known size to kill the
  // application on.
  service.behave({ only: PACK_FILE, onlyBytes: 15_000 });
  await button('下载内容包').click();
  const part = path.join(app.userData, 'knowledge/jiugong_tushuo/.jiugong_tushuo.json.part');
  // Gives false while the file doesn't exist, so the poll goes on instead of failing in statSync.
  await expect.poll(() => existsSync(part) && statSync(part).size).toBe(15_000);
  await app.kill();

  // Lifts the limit before the restart, so that the rest of the file can arrive.
  service.behave({});
  await restart();
  const received = await page.evaluate(async () => {
    const transferred: number[] = [];
    // The listener is added before the download starts, or the first progress number could be
    // missed.
    desk.pack.onProgress((progress) => transferred.push(progress.transferred));
    const { size } = await desk.pack.download('jiugong_tushuo');
    return [...transferred, size];
  });
  // Index 1 is the second progress number, or the full size if there was only one progress event.
  expect(received[1]).toBeGreaterThan(15_000);

  await restart({ VDL_API_ENV: '' });
  await openKnowledge();
  // The page says that it has local content only, so the chapter and the image below must come
  // from the disk.
  await page.getByText('内容源暂不可达 · 仅本地').waitFor();
  await page.getByText(/^第 1 章/).waitFor();
  const width = await page.evaluate(async () => {
    const book = await desk.pack.book('jiugong_tushuo');
    // Chapters may lack sections and sections may lack paragraphs; both then count as empty lists.
    const paras = book!.chapters.flatMap(({ sections = [] }) =>
      sections.flatMap((one) => one.paras ?? []),
    );
    const image = new Image();
    image.src = desk.pack.assetUrl('jiugong_tushuo', paras.find(({ src }) => src)!.src!);
    // decode() rejects if the image can't be loaded or read, so a bad asset address fails here and
    // not at the width.
    await image.decode();
    return image.naturalWidth;
  });
  expect(width).toBeGreaterThan(0);
  await restart();
  // The book also opens while the content source accepts requests but never answers.
  service.behave({ silent: true });
  await openKnowledge();
  // The short timeout is part of the test: the local book may not wait long for the silent source.
  await page.getByText(/^第 1 章/).waitFor({ timeout: 8000 });
  service.behave({});
});

test('a wrong checksum is reported once, and stays on the page until a retry works', async () => {
  const content = packContentOf('bazi_rumen')!;
  // The checksum has the usual 32 digits but doesn't belong to the content.
  publishPack(service.db, { packId: 'bazi_rumen', version: '1.0', content, md5: 'f'.repeat(32) });
  await openKnowledge();
  await pick('八字入门四讲');
  await button('下载内容包').click();
  await box()
    .getByText(/^下载失败：内容包校验失败：/)
    .waitFor();
  await close();
  // Counted right after closing, so a second report of the same failure would show up here.
  expect(await box().count()).toBe(0);
  const line = page.getByRole('status').filter({ hasText: '八字入门四讲 内容包更新失败' });
  // Publishes the same version and content without the wrong checksum, which lets the retry
  // succeed.
  publishPack(service.db, { packId: 'bazi_rumen', version: '1.0', content });
  await line.getByRole('button', { name: '重试' }).click();
  await page.getByText('已装 v1.0').waitFor();
  expect(await line.count()).toBe(0);
});

test('检查更新 names the versions, and 更新 brings the new one', async () => {
  // Sets the name that the dialog and the list of volumes are searched for below.
  const content = { ...packContentOf('bazi_rumen')!, name: '八字入门四讲' };
  publishPack(service.db, { packId: 'bazi_rumen', version: '1.1', content });
  await button('检查更新').click();
  await box().getByText('· 八字入门四讲（v1.0 → v1.1）').waitFor();
  await close();
  // The old version can be read until it is updated.
  await button('更新内容包').waitFor();
  await page.getByText(/^第 1 章/).waitFor();
  expect(await button('阅读正文').isEnabled()).toBe(true);
  await button('分册管理').click();
  // The last match is taken, as the buttons of the page behind also contain '更新'.
  await button('更新').last().click();
  const volume = page.getByRole('listitem').filter({ hasText: '八字入门四讲' });
  await volume.getByText(/^版本 v1.1 · .* 已装$/).waitFor();
  await button('关闭').first().click();
});

test('favourites and their notes are kept when the pack is uninstalled', async () => {
  await page.evaluate(() => desk.pack.download('ziwei_yaoyi'));
  await tab('我的收藏');
  // Each new folder is opened once it is named, so 精读 is the open one after the loop. The
  // favourite added later must land there.
  for (const name of ['泛读', '精读']) {
    await button('＋目录').click();
    await page.getByPlaceholder('目录名').fill(name);
    await page.keyboard.press('Enter');
    await button(name).first().click();
  }

  await tab('我的词条');
  await pick('斗数要义六十条');
  await page.getByText('斗数要义六十条（60）').waitFor();
  // The spaces around the word must not spoil the search.
  await page.getByPlaceholder('搜标题').fill(' 天机 ');
  const row = page.getByRole('listbox', { name: '词条' }).getByRole('option').first();
  // The title is read from the row and not fixed here, so the test doesn't depend on which entry
  // comes first.
  const title = await row.locator('span').innerText();
  await row.click();
  await page.getByRole('heading', { name: title }).waitFor();
  await button('收藏').click();
  await box().getByText('已收藏到「我的收藏」').waitFor();
  await close();

  // The entry is in the folder that was open, and can be moved to another one.
  const kept = page.getByRole('option', { name: new RegExp(title) });
  await kept.click();
  const folder = page.getByRole('combobox', { name: /^目录：/ });
  expect(await folder.locator(':checked').innerText()).toBe('精读');
  await folder.selectOption('泛读');
  // The list shows the open folder only, so the moved entry leaves it and is looked up in 泛读 next.
  await kept.waitFor({ state: 'detached' });
  await button('泛读').first().click();
  await kept.click();
  await page.getByPlaceholder('记录研习心得').fill('机梁会照时再看');
  // Unsaved text is still there after a visit to another tab.
  await tab('我的书籍');
  await tab('我的收藏');
  await kept.click();
  expect(await page.getByPlaceholder('记录研习心得').inputValue()).toBe('机梁会照时再看');
  await button('保存笔记').click();
  await close();

  await button('分册管理').click();
  await page
    .getByRole('listitem')
    .filter({ hasText: '斗数要义六十条' })
    .getByRole('button', { name: '卸载' })
    .click();
  await close();
  // Checks the disk as well: the pack's directory must be gone before the note is looked for.
  await expect.poll(() => existsSync(path.join(app.userData, 'knowledge/ziwei_yaoyi'))).toBe(false);
  await button('关闭').first().click();
  await tab('我的笔记');
  const note = page.getByRole('option', { name: new RegExp(`${title} 词条备注`) });
  await note.getByText('机梁会照时再看').waitFor();

  await tab('我的收藏');
  await kept.click();
  await button('移出收藏').click();
  await box()
    .getByText(/及其备注？/)
    .waitFor();
  // Only the question is tested; cancelling keeps the favourite and its note.
  await button('取消').click();
});

test('a new note is stored when the user leaves it, a changed one says that it is not saved', async () => {
  await openKnowledge();
  await tab('我的笔记');
  // These are functions because the test restarts the application in between, and they must then
  // look at the current page.
  const title = () => page.getByRole('textbox', { name: '标题' });
  const body = () => page.getByRole('textbox', { name: '正文' });
  const add = async () => {
    await button('＋新建').click();
    // Waits for the empty editor, or the next fill could go into the note that was open before.
    await expect.poll(() => title().inputValue()).toBe('');
  };
  /** Reads a copy of the archive, as a backup would be. */
  const stored = async () => {
    const { path: file } = await page.evaluate(() => desk.db.getDataPath());
    const copy = path.join(path.dirname(app.userData), 'copy.db');
    // Only the main database file is copied, so changes that were still in a separate write-ahead
    // log would be missing from the result.
    copyFileSync(file, copy);
    const db = new Database(copy);
    const notes = db.prepare("select title, body from kb_entry where source = 'self'").all();
    db.close();
    return notes;
  };
  await add();
  await title().fill('七杀朝斗');
  await body().fill('寅申子午');
  // Starting another note leaves the first one, which is what stores it.
  await add();
  await page.getByRole('option', { name: '七杀朝斗' }).click();
  const first = { title: '七杀朝斗', body: '寅申子午' };
  // The second one was left without a text.
  await expect.poll(stored).toEqual([first]);

  await title().fill('七杀仰斗');
  await body().fill('改写');
  await page.getByRole('option', { name: '七杀仰斗 未保存' }).waitFor();
  await button('删除').click();
  await box().getByText('删除笔记「七杀仰斗」？').waitFor();
  await button('取消').click();
  // Leaves the changed note without saving it. Unlike a new note it isn't stored by that, so the
  // archive still has its old title and text below.
  await add();
  await body().fill('退出之前');
  await restart();
  // There is no poll here: the note that was open at the restart must be stored by the time the
  // application is back.
  expect(await stored()).toEqual([first, { title: '', body: '退出之前' }]);
  await openKnowledge();
  await tab('我的笔记');
  // The unsaved change itself outlived the restart, although the archive didn't contain it.
  await page.getByRole('option', { name: '七杀仰斗 未保存' }).click();
  await expect.poll(() => body().inputValue()).toBe('改写');
  await button('保存').click();
  await close();
  await expect.poll(() => page.getByText('未保存').count()).toBe(0);
});

test('a note that is being written stays open when a newer one is added above it', async () => {
  await openKnowledge();
  await tab('我的笔记');
  const body = page.getByRole('textbox', { name: '正文' });
  await page.evaluate(async () => {
    // Adds enough notes to make the list scroll.
    for (let n = 0; n < 60; n++) await desk.kb.saveEntry({ id: `old${n}`, level: 'self' });
  });
  const list = page.getByRole('listbox', { name: '笔记' });
  await page.getByRole('option').nth(20).waitFor();
  // Moves to the end first, otherwise a scroll position of 0 would prove nothing about the new
  // note.
  await list.press('End');
  await button('＋新建').click();
  // The list shows the new note, which is its first one.
  await expect.poll(() => list.evaluate((element) => element.scrollTop)).toBe(0);
  await expect.poll(() => body.inputValue()).toBe('');
  await body.pressSequentially('机月同梁');
  await page.evaluate(async () => {
    const born = { gender: 1, bornDate: '1984-02-04 23:30' };
    // The note is tied to a person, whose name then appears in its row.
    const { uid } = await desk.db.addPerson({ name: '李四', ...born });
    await desk.kb.saveEntry({ id: 'late', level: 'self', title: '后来的笔记', fateUid: uid });
  });
  await page.getByRole('option', { name: '后来的笔记 李四' }).waitFor();
  // Types into whatever has the focus, without naming the field, so the test fails if the new row
  // takes the focus away.
  await page.keyboard.type('作吏人');
  expect(await body.inputValue()).toBe('机月同梁作吏人');
});

test('the study pop-up of 八字 quotes the entry pack, or offers to download it', async () => {
  await setSetting(page, 'study.hover.enabled', '1');
  await openChart(page, { shushu: 'char8' });
  const cell = page.getByRole('row', { name: /^天干/ }).getByRole('cell').last();
  const popup = page.locator('.study-float');
  const look = async (text: string) => {
    // Closes the pop-up and moves the mouse away before each look, so that every poll hovers
    // afresh and reads newly made text.
    const read = async () => {
      await page.keyboard.press('Escape');
      await page.mouse.move(5, 5);
      await cell.hover();
      return popup.innerText();
    };
    await expect.poll(read).toContain(text);
  };
  await look('词条包未下载到本机（子平精要）');
  await popup.getByRole('button', { name: '去下载' }).click();
  await button('下载').click();
  await page.getByText('甲木参天').first().waitFor();
  // The download led away from the chart, so it is opened again.
  await openChart(page, { shushu: 'char8' });
  await look('【词条包精要】');
});
