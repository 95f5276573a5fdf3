/*
 * Checks how file names are cleaned, cut at 80 characters or 235 bytes, and replaced when nothing
 * remains.
 */
import { expect, test } from 'vitest';
import { safeFileName } from './fileBox';

test.each([
  ['甲/乙:丙', '甲_乙_丙'],
  [' 张三 \t\n 批注 ', '张三 __ 批注'],
  ['\\*?"<>|', '_______'],
  ['\u3000 ', '导出'],
  ['', '导出'],
  [`${'a'.repeat(79)}𠀀乙`, `${'a'.repeat(79)}𠀀`],
  ['甲'.repeat(90), '甲'.repeat(78)],
])('the file name of %j', (text, name) => {
  expect(safeFileName(text)).toBe(name);
});
