/*
 * Checks how skill bundles are installed on a real temporary folder: replacement by a new version,
 * refusal of paths that lead outside, and recovery from an interrupted update. Each test gets its
 * own store, so nothing installed carries over.
 */
import { existsSync, mkdirSync, readdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { tempStore } from '../../db/tempStore';
import { installedSkill, readSkillFile, skillFilesReady, storeSkill } from './skillFiles';

let store: ReturnType<typeof tempStore>;
beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
});
afterEach(() => store.remove());

/**
 * The counts can stay 0 because `storeSkill` reads only the version and the files.
 */
const bundle = (version: string, files: Record<string, string>) => ({
  version,
  files: Object.entries(files).map(([path, content]) => ({ path, content })),
  fileCount: 0,
  totalBytes: 0,
});
const read = (path: string) => readSkillFile('reading', path);
const folder = () => join(store.userData, 'skills');

test('a new version replaces the whole folder of the old one', () => {
  storeSkill('reading', bundle('1', { 'SKILL.md': '一', 'data/old.json': '{}' }));
  expect(installedSkill('reading')).toMatchObject({
    version: '1',
    files: ['SKILL.md', 'data/old.json'],
  });
  storeSkill('reading', bundle('2', { 'SKILL.md': '二' }));
  expect([read('SKILL.md'), read('data/old.json')]).toEqual(['二', null]);
  // Also proves that no `.next-` or `.former-` folder is left behind.
  expect(readdirSync(folder()).sort()).toEqual(['installed.json', 'reading']);
});

// The first four rows have a bad path, the last four a bad id. `a/../../reading2/x` leads to a
// sibling folder whose name merely starts with `reading`, which a plain comparison of prefixes
// would let through.
test.each([
  ['reading', '../x'],
  ['reading', '/tmp/x'],
  ['reading', '.'],
  ['reading', 'a/../../reading2/x'],
  ['..', 'x'],
  ['a/b', 'x'],
  ['.next-reading', 'x'],
  ['installed.json', 'x'],
])('a bundle %s with the path %s is refused and changes nothing', (id, path) => {
  storeSkill('reading', bundle('1', { 'SKILL.md': '一' }));
  // The valid `SKILL.md` comes before the bad path, so this would catch a version that writes
  // files before it has checked all paths.
  expect(() => storeSkill(id, bundle('2', { 'SKILL.md': '二', [path]: 'x' }))).toThrow(
    '技能包路径越界',
  );
  expect(read('SKILL.md')).toBe('一');
  expect(readdirSync(folder()).sort()).toEqual(['installed.json', 'reading']);
});

test('an interrupted update leaves the previous copy in use', () => {
  storeSkill('reading', bundle('1', { 'SKILL.md': '一' }));
  // Can't be written, because `a` is a folder by the time its file is due.
  const broken = bundle('2', { 'SKILL.md': '二', 'a/b': '', a: '' });
  // The write fails inside `.next-reading`, before the installed folder is renamed.
  expect(() => storeSkill('reading', broken)).toThrow();
  expect(read('SKILL.md')).toBe('一');

  // Recreates the state between the two renames of an update, when the skill exists only under its
  // `.former-` name. `skillFilesReady` has to rename it back before it looks for the files.
  renameSync(join(folder(), 'reading'), join(folder(), '.former-reading'));
  expect(skillFilesReady('reading', ['SKILL.md'])).toBe(true);
  expect(existsSync(join(folder(), 'reading'))).toBe(true);
});
