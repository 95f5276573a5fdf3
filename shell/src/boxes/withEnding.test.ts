/*
 * Checks `withEnding` on paths in a temporary folder, with `.csv` as the ending to add.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { withEnding } from './withEnding';

const folder = mkdtempSync(path.join(tmpdir(), 'ending-'));
afterAll(() => rmSync(folder, { recursive: true }));

const FILTERS = [
  { name: 'CSV', extensions: ['csv'] },
  { name: '文本文件', extensions: ['txt'] },
];

test.each([
  ['张三', '张三.csv'],
  ['张三 1990.1', '张三 1990.1.csv'],
  ['张三.CSV', '张三.CSV'],
  ['张三.txt', '张三.txt'],
  ['已有', '已有'],
])('%s is saved as %s', (typed, saved) => {
  // Only the last row's full name exists on disk, so `已有` stays as typed while `张三` gains `.csv`.
  writeFileSync(path.join(folder, '已有.csv'), '');
  expect(withEnding(path.join(folder, typed), FILTERS)).toBe(path.join(folder, saved));
});
