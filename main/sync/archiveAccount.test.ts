import { mkdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { getCurrentDbPath } from '../db/connection';
import { addPerson } from '../db/dao/persons';
import { initDb } from '../db/dataPath';
import { initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import { assertAccount, isOfOtherAccount, syncArchiveWith } from './archiveAccount';
import { cloudPersonsOf } from './cloudPersons';

let store: ReturnType<typeof tempStore>;
beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  initDb();
});
afterEach(() => store.remove());

const born = { gender: 1, bornDate: '1990-01-05 08:30' };
const cloudWith = (fateCode: string) =>
  cloudPersonsOf([
    { groupName: '客户', fateDocList: [{ fateCode, fateName: '乙', solarDate: born.bornDate }] },
  ]);

test('an archive keeps its account when it is moved, and another archive has its own', () => {
  assertAccount('甲');
  const [first, moved] = [getCurrentDbPath(), join(store.userData, 'moved.db')];
  initDbAt(join(store.userData, 'other.db'));
  renameSync(first, moved);
  expect(isOfOtherAccount('乙', [])).toBe(false);
  assertAccount('乙');
  initDbAt(moved);
  expect([isOfOtherAccount('甲', []), isOfOtherAccount('乙', [])]).toEqual([false, true]);
  expect(() => assertAccount('乙')).toThrow('另一个账号');
  syncArchiveWith('乙');
  assertAccount('乙');
  expect(isOfOtherAccount('甲', [])).toBe(true);
});

test('before an account was noted, the ids of the persons tell it', () => {
  addPerson({ ...born, name: '甲' });
  expect(isOfOtherAccount('甲', cloudWith('F2'))).toBe(false);
  addPerson({ ...born, name: '乙', fateCode: 'F1' });
  expect(isOfOtherAccount('甲', cloudWith('F1'))).toBe(false);
  expect(isOfOtherAccount('乙', cloudWith('F2'))).toBe(true);
});
