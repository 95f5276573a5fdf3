import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { publishedPack, publishPack } from '../../service/packs';
import { signIn } from '../harness';
import { page, restart, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';
import { letReadClipboard } from '../harness/clipboard';
import { setSetting } from '../harness/openChart';
import { tells } from '../harness/shortLived';

startForFile({
  online: true,
  async begin() {
    await signIn(page, service);
    // Some seconds after its start, the application downloads the books that the user owns.
    service.db.exec('delete from owned_asset');
  },
});

async function open(assetId: string, chapter?: number): Promise<void> {
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('home'));
  await state.evaluate(
    ({ actions }, focus) => {
      actions.setBookReadFocus({ name: '', from: 'myassets', ...focus });
      actions.setPage('bookread');
    },
    { assetId, chapter },
  );
}

const button = (name: string) => page.getByRole('button', { name, exact: true });
const heading = (name: string) => page.getByRole('heading', { name });

/** The first visible block of the text, and its distance from the upper edge. */
const lineAtTop = () =>
  page.locator('.br-main').evaluate((area) => {
    const { top } = area.getBoundingClientRect();
    const blocks = [...area.querySelectorAll('[data-block]')];
    const block = blocks.find((each) => each.getBoundingClientRect().bottom > top + 1);
    return [block?.textContent, Math.round((block?.getBoundingClientRect().top ?? 0) - top)];
  });

/** Whether the element is on screen, neither scrolled away nor covered. */
const isInSight = (found: Locator) =>
  found.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });

test('a book opens where it was left, also after a restart', async () => {
  await page.setViewportSize({ width: 1024, height: 700 });
  await open('zhouyi');
  await heading('《周易》正文内容包尚未下载').waitFor();
  await button('下载内容包').click();
  await page.getByText('免费全文 · 共 64 章').waitFor();
  await page.getByRole('button', { name: /^第30章/ }).click();
  await heading('第 30 章 · 离').waitFor();
  await page.locator('.br-main').hover();
  await page.mouse.wheel(0, 222);
  await expect.poll(() => page.locator('.br-main').evaluate((area) => area.scrollTop)).toBe(222);
  const left = await lineAtTop();

  await restart();
  await page.setViewportSize({ width: 1024, height: 700 });
  await open('zhouyi');
  const note = page.getByText('续读中 · 第 30 章 · 离 · 已回到上次位置（左侧目录可跳章）');
  await expect.poll(() => isInSight(note)).toBe(true);
  expect(await lineAtTop()).toEqual(left);

  await open('zhouyi', 4);
  await heading('第 5 章 · 需').waitFor();
  await expect(page.getByText('续读中').count()).resolves.toBe(0);
});

test('notes and study chat get selected text in its original characters', async () => {
  await open('zhouyi', 4);
  await letReadClipboard(page);
  await setSetting(page, 'app.complex', '1');
  /** Selects from the end of one paragraph to the beginning of the next. */
  const select = () =>
    page.getByText('彖曰：需，須也').evaluate((paragraph) => {
      const [from, to] = [paragraph.firstChild as Text, paragraph.nextElementSibling!.firstChild!];
      getSelection()!.setBaseAndExtent(from, from.length - 5, to, 7);
      paragraph.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }));
    });
  const text = '往有功也。\n\n象曰：云上于天';
  const status = '.selection-tip [role=status]';
  /** The bar would show the last message, and close, if the same text were selected again. */
  const barIsGone = () => page.locator('.selection-tip').waitFor({ state: 'detached' });
  await select();
  await tells(page, status, '已存入筆記', () => button('存入筆記').click());
  await page.keyboard.press('Enter');
  const [note, ...others] = await page.evaluate(async () => {
    const listed = await desk.kb.listEntries({ source: 'booksel' });
    return Promise.all(listed.map(({ id }) => desk.kb.getEntry(id)));
  });
  expect(others).toEqual([]);
  expect(note).toMatchObject({
    level: 'self',
    refId: 'zhouyi',
    section: '第 5 章 · 需',
    title: '《周易》 第 5 章 · 需 · 往有功也。',
    body: text,
    tags: '书籍摘录',
  });

  await barIsGone();
  await select();
  await tells(page, status, '已複製', () => button('複製').click());
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  expect(copied).toBe('往有功也。\n\n象曰：雲上於天');

  await barIsGone();
  await select();
  await button('問 AI').click();
  const study = page.getByRole('main', { name: 'AI 研習' });
  const box = study.getByRole('textbox').last();
  await expect.poll(() => box.inputValue()).toBe(text);
  await study.getByText('周易', { exact: true }).waitFor();
  await setSetting(page, 'app.complex', '0');
});

test('after an update the book opens at its last chapter if the former one is gone', async () => {
  const pack = publishedPack(service.db, 'zhouyi')!;
  const chapters = pack.content.book!.chapters.slice(0, 4);
  chapters[3] = { no: 4, title: '蒙（校订）', sections: [] };
  await open('zhouyi', 40);
  await heading('第 41 章 · 损').waitFor();
  publishPack(service.db, {
    ...pack,
    version: '2.0',
    content: { name: '周易', book: { chapters } },
  });

  await open('zhouyi', 40);
  service.behave({ only: { route: 'GET /knowledge/books/{packId}/{fileName}' }, breaks: true });
  await button('有新版 · 更新').click();
  await page.getByText(/^更新失败：/).waitFor({ timeout: 30_000 });
  service.behave({});
  await button('确定').click();
  await heading('第 41 章 · 损').waitFor();

  await button('有新版 · 更新').click();
  await heading('第 4 章 · 蒙（校订）').waitFor();
  await page.getByText('（本章正文整理中）').waitFor();
  await button('有新版 · 更新').waitFor({ state: 'detached' });
});

test('the theme of the reader changes no other page, and pictures load offline', async () => {
  await open('jiugong_tushuo');
  await button('下载内容包').click();
  await page.getByText(/^免费全文 · 共/).waitFor();
  await button('护眼模式').click();
  await page.getByRole('radio', { name: /暗夜/ }).click();
  await expect.poll(() => page.evaluate(() => desk.db.getSetting('book.readTheme'))).toBe('dark');

  await service.close();
  await restart();
  await open('jiugong_tushuo');
  await button('护眼 · 暗夜').waitFor();
  const colourOf = (selector: string) =>
    page.locator(selector).evaluate((element) => getComputedStyle(element).backgroundColor);
  expect(await colourOf('.br')).toBe('rgb(14, 16, 19)');
  expect(await colourOf('body')).not.toBe('rgb(14, 16, 19)');

  const picture = page.getByRole('img', { name: /洛书九宫点图/ });
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0);
  await picture.click();
  await page.getByRole('dialog', { name: /^洛书/ }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await open('bazi_rumen');
  await page.getByText('内容包状态获取失败（离线且未安装内容包时无法阅读）').waitFor();
});
