import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openKept } from './kept';

let folder: string;
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'vondrel-kept-'))));
afterEach(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

test('texts are still there after a restart, the latest last', async () => {
  const kept = openKept(folder);
  await Promise.all([kept.keep('a', '甲'), kept.keep('b', '乙'), kept.keep('c', '丙')]);
  await Promise.all([kept.keep('a', '甲甲'), kept.keep('b', null)]);
  kept.close();
  const again = openKept(folder);
  expect(Object.entries(again.all())).toEqual([
    ['c', '丙'],
    ['a', '甲甲'],
  ]);
  again.close();
});

test('a start keeps the newest drafts and everything else', async () => {
  const kept = openKept(folder);
  const open = kept.keep('vdl.session.v1', '{}');
  const drafts = Array.from({ length: 60 }, (_, n) => kept.keep(`draft:${n}`, '…'));
  await Promise.all([open, ...drafts]);
  expect(Object.keys(kept.all())).toHaveLength(61);
  kept.close();
  const again = openKept(folder);
  expect(Object.keys(again.all())).toHaveLength(51);
  expect(again.all()).toMatchObject({ 'vdl.session.v1': '{}', 'draft:59': '…' });
  again.close();
});

test('a damaged file is put aside and does not stop the start', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  writeFileSync(join(folder, 'drafts.db'), 'no database at all, but long enough to be read as one');
  const kept = openKept(folder);
  await kept.keep('a', '甲');
  kept.close();
  expect(existsSync(join(folder, 'drafts.db.damaged'))).toBe(true);
  expect(openKept(folder).all()).toEqual({ a: '甲' });
});
