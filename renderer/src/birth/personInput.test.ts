/*
 * Feeds stored rows to `personRowToInput`, `genderText` and `birthOfRow` and checks what becomes
 * of missing or unreadable parts. The first always returns a person filled with defaults, while
 * the last gives undefined unless the date is complete.
 */
import { expect, test } from 'vitest';
import { birthOfRow, genderText, type PersonBirthRow, personRowToInput } from './personInput';
import type { PersonInput } from './types';

// The expected part is partial and compared with `toMatchObject`, so a case names just the fields
// it is about.
test.each<[string, PersonBirthRow, Partial<PersonInput>]>([
  [
    'a full row',
    {
      name: '陈一',
      gender: 0,
      bornDate: '1990-05-03 08:07',
      dateType: 'CN',
      monthType: 'RUN',
      city: '成都',
      longitude: 104.06,
      latitude: 30.67,
    },
    {
      name: '陈一',
      gender: 'female',
      year: 1990,
      month: 5,
      day: 3,
      hour: 8,
      minute: 7,
      dateType: 'lunar',
      isLeap: true,
      longitude: 104.06,
      latitude: 30.67,
      cityName: '成都',
    },
  ],
  ['no time', { bornDate: '1990-05-03' }, { day: 3, hour: 12, minute: 0 }],
  ['no date', { bornDate: '' }, { year: 2000, month: 1, day: 1, hour: 12, minute: 0 }],
  ['an unreadable minute', { bornDate: '1990-05-03 08:xx' }, { hour: 8, minute: 0 }],
  ['no gender', {}, { gender: 'male', dateType: 'solar', isLeap: false }],
  ['an ordinary month', { dateType: 'CN', monthType: 'CUR_MONTH' }, { isLeap: false }],
])('%s', (_, row, expected) => {
  const person = personRowToInput(row);
  expect(person).toMatchObject(expected);
  // `genderText` takes 0 from a row and 'female' from a person, and both forms must give the same
  // text.
  expect(genderText(row)).toBe(genderText(person));
});

test('a longitude kept as text is no longitude', () => {
  const row = { longitude: '104.06' } as unknown as PersonBirthRow;
  expect(personRowToInput(row)).not.toHaveProperty('longitude');
});

// Zeros count as missing, so 0000-00-00 gives no birth, whereas a full date without a time gets
// hour 12.
test.each([
  ['1990-05-03 08:07', 8],
  ['1990-05-03', 12],
  ['1990-05', undefined],
  ['0000-00-00 00:00', undefined],
  ['', undefined],
  [null, undefined],
])('a birth of %j has the hour %s', (bornDate, hour) => {
  expect(birthOfRow({ bornDate } as PersonBirthRow)?.hour).toBe(hour);
});
