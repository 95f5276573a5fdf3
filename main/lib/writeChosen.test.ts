/*
 * Checks in a temporary folder that a chosen file is created, replaced and, on failure, leaves no
 * partial file.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { writeChosen } from './writeChosen';

test('a file is written completely, and a failure leaves nothing behind', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vondrel-'));
  // The longest name that file systems allow.
  const file = join(folder, `${'a'.repeat(251)}.pdf`);
  // The name already has 251 + 4 = 255 characters, so a temporary name made by lengthening it
  // would fail.
  await writeChosen(file, Buffer.from('one'));
  await writeChosen(file, Buffer.from('two'));
  expect(readFileSync(file, 'utf8')).toBe('two');
  rmSync(file);

  mkdirSync(join(folder, 'taken'));
  // The data is written first; then the rename fails because a folder has the target's name.
  await expect(writeChosen(join(folder, 'taken'), Buffer.from('three'))).rejects.toThrow();
  expect(readdirSync(folder)).toEqual(['taken']);
  rmSync(folder, { recursive: true });
});
