/*
 * Checks the character table and the conversion that reads it in both directions. The conversion
 * pairs characters by index and ignores words, so the cases fix which characters change, which
 * stay, and which come back altered.
 */
import { expect, test } from 'vitest';
import { s2t, t2s } from './convert';
import { chinese } from './table';

test('the table pairs single characters by their place', () => {
  expect(chinese.S).toHaveLength(chinese.T.length);
  expect(chinese.S + chinese.T).toMatch(/^[\u4e00-\u9fff]+$/);
  // `indexOf` stops at the first hit, so a second entry for a character in S could never be
  // reached.
  expect(new Set(chinese.S).size).toBe(chinese.S.length);
});

test.each([
  ['紫微斗数', '紫微鬥數'],
  ['子丑寅卯', '子醜寅卯'],
  ['天干万与后发里钟于云几', '天幹萬與後發裏鐘於雲幾'],
  ['余制面乾', '余制面乾'],
  ['占问吉凶', '占問吉凶'],
  ['泽山咸六冲', '澤山咸六沖'],
  ['农历三台', '農曆三台'],
  ['A1 流年😀', 'A1 流年😀'],
  ['', ''],
])('%s is shown as %s, and back', (simplified, traditional) => {
  expect(s2t(simplified)).toBe(traditional);
  expect(t2s(traditional)).toBe(simplified);
});

// 垄 and 垅 both become 壟, and the way back takes the lower index in T, which is 垄.
test('a traditional form of two simplified characters becomes the first of them', () => {
  expect(t2s(s2t('垄垅垫埝滚磙滥漤绛绦嚯谑'))).toBe('垄垄垫垫滚滚滥滥绛绛嚯嚯');
});

test('simplified text stays as it is when it is converted to simplified', () => {
  const everyday = new TextDecoder('gb2312');
  // The 40 lead bytes from 0xb0 to 0xd7, with 94 trail bytes each, cover the everyday characters
  // of GB2312.
  const level1 = Array.from({ length: 40 }, (_, row) =>
    Array.from({ length: 94 }, (__, cell) =>
      everyday.decode(new Uint8Array([0xb0 + row, 0xa1 + cell])),
    ).join(''),
  ).join('');
  expect(t2s(level1)).toBe(level1);
});
