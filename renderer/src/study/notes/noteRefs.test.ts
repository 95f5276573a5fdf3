import { expect, test } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import { codesText, loadNoteRefPayload } from './noteRefs';

const load = (texts: string[], name = '张三', names?: string[]) => {
  const rows = texts.map((note, i) => ({
    note,
    updateTime: `2026-01-01 00:${String(i).padStart(2, '0')}:00`,
  }));
  fakePage({ 'db.listNotes': async () => rows.toReversed() } as never);
  return loadNoteRefPayload('u1', name, '档案B', names);
};

test('names and contacts are removed from notes before they are sent', async () => {
  const payload = await load([
    '张三问：手机 138-1234-5678，邮箱 zhang.san@example.com',
    'QQ号：12345678，微信 zhang_san；甲子年 2026 年 13 岁',
    '电话１３８１２３４５６７８或 138.1234.5678，加V：abc_123，加V后再说',
    '張三說：微信號為zhang_san',
    ' ',
  ]);
  expect(payload).toMatchObject({ uid: 'u1', name: '档案B' });
  expect(payload?.notes.map(({ text }) => text)).toEqual([
    '档案B问：手机 ***，邮箱 ***',
    'QQ号：***，微信 ***；甲子年 2026 年 13 岁',
    '电话***或 ***，加V：***，加V后再说',
    '档案B說：微信號為***',
  ]);
  expect((await load(['王者风范'], '王'))?.notes[0]?.text).toBe('王者风范');
  expect(await load([' '])).toBeUndefined();
});

test('notes name all persons of the question by their codes', async () => {
  // Names may contain one another. One of a single character is also a common word.
  const names = ['王芳', '王芳菲', '王'];
  const payload = await load(['王芳菲是王芳的姐姐，王者风范'], '王芳菲', names);
  expect(payload?.notes[0]?.text).toBe('档案B是档案A的姐姐，王者风范');
  expect(codesText(['第1张盘', '', '第2张盘'])).toBe(
    '批注中「档案A」是第1张盘，「档案C」是第2张盘。',
  );
});

test.each([
  ['60 short ones', 60, '字', 50, 1],
  ['50 long ones', 50, '字'.repeat(800), 39, 501],
  ['one that would be cut through an emoji', 1, `${'字'.repeat(499)}😀😀`, 1, 500],
])('%s', async (_what, count, text, kept, length) => {
  const notes = (await load(Array.from({ length: count }, () => text)))!.notes;
  expect([notes.length, notes[0]?.text.length]).toEqual([kept, length]);
});
