/*
 * Drives the help page: its contents list, its search and its export of diagnostics. The open
 * callback given to startForFile brings up the first chapter, which the tests take as their
 * starting point. Clicks and scrolling change the text column, and the tests then read back which
 * entry of the contents carries aria-current.
 */
import { expect, test } from 'vitest';
import { letReadClipboard } from '../harness/clipboard';
import { page, startForFile } from '../harness/forFile';
import { tells } from '../harness/shortLived';

startForFile({
  async open() {
    await page.getByTitle('帮助', { exact: true }).click();
    await page.getByText('第 1 / 12 章 · 共 55 节').waitFor();
  },
});

const contents = () => page.getByRole('navigation', { name: '目录' });
const entry = (name: string) => contents().getByRole('button', { name, exact: true });

/** How many pixels a section starts below the top of the text column. */
const below = (name: string) =>
  page.getByRole('heading', { name, exact: true }).evaluate((head) => {
    const column = head.closest('.help-column')!;
    const section = head.closest('[data-section]')!;
    return section.getBoundingClientRect().top - column.getBoundingClientRect().top;
  });

test('the contents scroll to a section of another chapter and mark the current one', async () => {
  await entry('读懂紫微盘').click();
  await page.getByText('第 2 / 12 章').waitFor();
  // With 0 digits, toBeCloseTo accepts a difference of less than half a pixel.
  expect(await below('读懂紫微盘')).toBeCloseTo(12, 0);
  expect(await entry('读懂紫微盘').getAttribute('aria-current')).toBe('true');
  await page.getByTitle('回到顶部').click();
  await expect.poll(() => entry('添加档案与临时盘').getAttribute('aria-current')).toBe('true');
  // The text ends before this section can reach the top, but it must be marked all the same.
  await entry('紫占与两种反推').click();
  await expect.poll(() => entry('紫占与两种反推').getAttribute('aria-current')).toBe('true');
  // The wheel acts on whatever is under the mouse, so the mouse must be over the column first.
  await page.locator('.help-column').hover();
  await page.mouse.wheel(0, -400);
  // An entry that is not current has no such attribute at all, rather than the value false.
  await expect.poll(() => entry('紫占与两种反推').getAttribute('aria-current')).toBeNull();
});

test('the search highlights matches, and one click shows all sections again', async () => {
  await entry('紫占与两种反推').click();
  await page.getByRole('heading', { name: '排盘与盘面' }).waitFor();
  const field = page.getByPlaceholder('搜索功能、按钮名或关键词…');
  await field.fill('byok');
  await page.getByRole('heading', { name: '搜索结果' }).waitFor();
  // The query is in lower case and the mark in upper case, so the search must ignore case.
  expect(await page.locator('.help-column mark').allTextContents()).toContain('BYOK');
  await field.fill('没有这个词');
  await contents().getByText('没有匹配的条目').waitFor();
  await page.getByRole('button', { name: '查看全部 55 节' }).click();
  await page.getByRole('heading', { name: '排盘与盘面' }).waitFor();
  // The same click that brings back the sections has to empty the field too.
  expect(await field.inputValue()).toBe('');
});

test('signed out, the diagnostics report names the provider and model, and no key', async () => {
  await letReadClipboard(page);
  await page.evaluate(async () => {
    const models = [{ id: 'star-1', name: '小星' }];
    const provider = { id: 'own', name: '自家', protocol: 'openai-completions' } as const;
    await desk.aiConfig.save({
      version: 1,
      providers: [{ ...provider, baseUrl: 'https://ai.invalid/v1', requiresKey: true, models }],
      default: { providerId: 'own', modelId: 'star-1' },
    });
    // A key is stored so that its absence from the report means something.
    await desk.byok.saveKey('own', 'sk-secret');
  });
  await tells(page, 'button', '已复制到剪贴板', () =>
    page.getByRole('button', { name: '导出诊断信息' }).click(),
  );
  const report = await page.evaluate(() => navigator.clipboard.readText());
  // No channel was chosen here, so the report says 官方, yet it still names the configured provider.
  // The order of the lines is not checked.
  for (const line of [
    'AI 通道: 官方',
    '当前提供方: 自家(own) https://ai.invalid/v1',
    '当前模型: 小星 / star-1',
    '本地资料: (未登录/无)',
    '登录用户: (未登录)',
  ])
    expect(report).toContain(line);
  expect(report).not.toContain('sk-secret');
});
