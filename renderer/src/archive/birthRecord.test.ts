/*
 * Passes `changePerson` a record with one change and compares what reaches `db.updatePerson`.
 */
import type { PersonRecord, PersonRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { fakePage } from '../lib/fakePage';
import { changePerson } from './birthRecord';

const stored = {
  uid: 'u_1',
  name: '甲',
  gender: 1,
  groupId: 2,
  bornDate: '1990-01-05 08:30',
  dateType: 'EN',
  monthType: 'NORMAL',
  bazi: '己巳丁丑庚午庚辰',
} as PersonRow;
/**
 * These go into every record unchanged, so they must be filtered out again, except `bornDate` when
 * the calendar is sent.
 */
const { name, gender, groupId, bornDate } = stored;

test.each<[string, Partial<PersonRecord>, object]>([
  ['a name', { name: '乙' }, { name: '乙' }],
  [
    'the calendar',
    { dateType: 'CN', monthType: 'NORMAL', bazi: '' },
    { bornDate, dateType: 'CN', monthType: 'NORMAL', bazi: '' },
  ],
  // For a person without a birth date the pillars may be all there is.
  ['the place', { longitude: 87.6, bazi: stored.bazi }, { longitude: 87.6, bazi: stored.bazi }],
])('only what the user has changed is stored: %s', async (_, change, expected) => {
  // `changePerson` reads the row again at the end and throws without one.
  const { sent } = fakePage({ 'db.getPerson': () => Promise.resolve(stored) });
  await changePerson(stored, { record: { name, gender, groupId, bornDate, ...change } }, {});
  // An entry holds the operation, the uid and then the change, hence index 2.
  expect(sent.find(([operation]) => operation === 'db.updatePerson')?.[2]).toEqual(expected);
});
