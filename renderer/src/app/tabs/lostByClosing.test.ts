/*
 * Checks which tabs count as lost when closed. Each row gives only the fields that decide its
 * case, the test fills in the rest, and the one tab is closed with none staying open.
 */
import { formatAskTime } from '@vondrel/qimen';
import { expect, test } from 'vitest';
import type { AppState } from '../state';
import { lostByClosing } from './lostByClosing';

const person = { name: '甲', year: 1984, month: 2, day: 4, hour: 23, minute: 30 };
const now = formatAskTime(new Date());
/**
 * Splits a date into the fields of a person; `getMonth` counts from 0, hence the 1 added.
 */
const ofPresent = (time: Date) => {
  const [year, month, day] = [time.getFullYear(), time.getMonth() + 1, time.getDate()];
  const hour = time.getHours();
  return { isOfPresent: true, origHour: hour, person: { year, month, day, hour, minute: 0 } };
};
/**
 * Its date is part of the comparison, so it can't match the present even at the same hour.
 */
const then = '2024-03-01 10:00';

// The board rows set `askTime` and `baseAskTime` apart to show that the base time decides.
test.each([
  ['a birth that was entered', { tabs: [{ person }] }, true],
  ['a saved person', { tabs: [{ person, uid: 'u' }] }, false],
  ['a chart of 反推', { tabs: [{ person, isInferred: true }] }, false],
  ['a 紫占 of now', { tabs: [ofPresent(new Date())] }, false],
  ['a 紫占 of another time', { tabs: [ofPresent(new Date(2024, 2, 1, 10))] }, true],
  ['a board of now', { qimenTabs: [{ askTime: then, baseAskTime: now }] }, false],
  ['a board of now with a question', { qimenTabs: [{ baseAskTime: now, question: '财' }] }, true],
  ['a board of another time', { qimenTabs: [{ askTime: now, baseAskTime: then }] }, true],
  ['a saved board', { qimenTabs: [{ baseAskTime: then, savedUid: 'q' }] }, false],
  ['thrown coins', { liuyaoTabs: [{ askTime: now, chart: { method: 'ONLINE' } }] }, true],
  ['a hexagram of now', { liuyaoTabs: [{ askTime: now, chart: { method: 'TIME' } }] }, false],
])('closing %s loses it: %o', (_what, open, isLost) => {
  // All three strips must exist, because `lostByClosing` filters each of them.
  const none = { tabs: [], qimenTabs: [], liuyaoTabs: [] };
  const app = Object.fromEntries(
    Object.entries({ ...none, ...open }).map(([strip, tabs]) => [
      strip,
      (tabs as object[]).map((tab) => ({ id: 'a', name: '甲', ...tab })),
    ]),
  ) as unknown as AppState;
  expect(lostByClosing(['a'], app)).toHaveLength(isLost ? 1 : 0);
});
