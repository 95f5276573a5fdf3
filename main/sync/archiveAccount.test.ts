/*
 * Checks how an archive file is tied to an account, using real database files in a temporary
 * folder. The tests copy, rename and reopen files to play the part of a user who moves an archive,
 * restores a backup or receives somebody else's. The id inside a file travels with it, while the
 * notes about accounts and sync times stay on the computer, and the expectations follow from
 * comparing the two.
 */
import { copyFileSync, mkdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { closeDb, getCurrentDbPath } from '../db/connection';
import { addPerson } from '../db/dao/persons';
import { setSetting } from '../db/dao/settings';
import { initDb } from '../db/dataPath';
import { initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import {
  assertAccount,
  isBehind,
  isOfOtherAccount,
  noteSyncTime,
  separateArchive,
  syncArchiveWith,
} from './archiveAccount';
import { cloudPersonsOf } from './cloudPersons';

let store: ReturnType<typeof tempStore>;
beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  initDb();
});
afterEach(() => store.remove());

const born = { gender: 1, bornDate: '1990-01-05 08:30' };
/**
 * Name and birth are filled in because cloudPersonsOf would skip the person otherwise;
 * isOfOtherAccount compares the fateCode alone.
 */
const cloudWith = (fateCode: string) =>
  cloudPersonsOf([
    { groupName: '客户', fateDocList: [{ fateCode, fateName: '乙', solarDate: born.bornDate }] },
  ]);

test('an archive keeps its account when it is moved, and another archive has its own', () => {
  assertAccount('甲');
  const [first, moved] = [getCurrentDbPath(), join(store.userData, 'moved.db')];
  // Another archive is opened first, so that the file being renamed is no longer the open one.
  initDbAt(join(store.userData, 'other.db'));
  renameSync(first, moved);
  expect(isOfOtherAccount('乙', [])).toBe(false);
  assertAccount('乙');
  initDbAt(moved);
  expect([isOfOtherAccount('甲', []), isOfOtherAccount('乙', [])]).toEqual([false, true]);
  expect(() => assertAccount('乙')).toThrow('另一个账号');
  // Stands for the user's consent: the file gets a new id that belongs to 乙, so the same assertion
  // now passes.
  syncArchiveWith('乙');
  assertAccount('乙');
  expect(isOfOtherAccount('甲', [])).toBe(true);
});

/** Copies the open archive and opens it again. */
function copyTo(name: string): string {
  const [path, copy] = [getCurrentDbPath(), join(store.userData, name)];
  // Closed while it is copied. Afterwards the original is open again, so a test that wants the
  // copy must open it itself.
  closeDb();
  copyFileSync(path, copy);
  initDbAt(path);
  return copy;
}

test('a copy that is synced with another account leaves the archive its own', () => {
  assertAccount('她');
  const hers = getCurrentDbPath();
  initDbAt(copyTo('his.db'));
  syncArchiveWith('他');
  expect([isOfOtherAccount('他', []), isOfOtherAccount('她', [])]).toEqual([false, true]);
  initDbAt(hers);
  expect([isOfOtherAccount('他', []), isOfOtherAccount('她', [])]).toEqual([true, false]);
});

test("each copy of somebody else's archive needs the user's consent", () => {
  // She has synced it on her own computer.
  setSetting('sync.archive', 'hers');
  addPerson({ ...born, name: '乙', fateCode: 'F1' });
  const newer = copyTo('newer.db');
  // The id 'hers' has no account on this computer, so the persons decide: F1 is not among the
  // cloud's F2.
  expect(isOfOtherAccount('他', cloudWith('F2'))).toBe(true);
  syncArchiveWith('他');
  // By now his account has her persons.
  expect(isOfOtherAccount('他', cloudWith('F1'))).toBe(false);
  initDbAt(newer);
  // F1 matches now, but the sync above noted that 他 got a copy of 'hers', and that note is checked
  // before the persons.
  expect(isOfOtherAccount('他', cloudWith('F1'))).toBe(true);
  expect(() => assertAccount('他')).toThrow('另一个账号');
  expect(isOfOtherAccount('她', cloudWith('F1'))).toBe(false);
  assertAccount('她');
});

test('a backup is behind the last sync until it has become an archive of its own', () => {
  assertAccount('甲');
  const path = getCurrentDbPath();
  const unsynced = copyTo('unsynced.db');
  noteSyncTime();
  const synced = copyTo('synced.db');
  expect(isBehind()).toBe(false);
  noteSyncTime();
  // The first copy has no sync time, which counts as 0, and the second has that of the first sync.
  // Both are below the time of the second sync, which is at least 1 higher. A new id has no noted
  // time, so separating ends this, yet the account remains 甲.
  for (const backup of [unsynced, synced]) {
    initDbAt(backup);
    expect(isBehind()).toBe(true);
    separateArchive();
    expect([isBehind(), isOfOtherAccount('乙', [])]).toEqual([false, true]);
  }
  initDbAt(path);
  expect(isBehind()).toBe(false);
});

test('before an account was noted, the ids of the persons tell it', () => {
  // Without a fateCode there is nothing to compare, so no other account is suspected.
  addPerson({ ...born, name: '甲' });
  expect(isOfOtherAccount('甲', cloudWith('F2'))).toBe(false);
  addPerson({ ...born, name: '乙', fateCode: 'F1' });
  expect(isOfOtherAccount('甲', cloudWith('F1'))).toBe(false);
  expect(isOfOtherAccount('乙', cloudWith('F2'))).toBe(true);
});
