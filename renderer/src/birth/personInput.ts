import type { PersonRow } from '@vondrel/bridge';
import type { PersonInput } from './types';

/** The fields of a stored person that a chart needs; an old row may lack any of them. */
export type PersonBirthRow = Partial<
  Pick<
    PersonRow,
    'name' | 'gender' | 'bornDate' | 'dateType' | 'monthType' | 'city' | 'longitude' | 'latitude'
  >
>;

/** Any part may be missing in an old row. */
function readBornDate({ bornDate }: Pick<PersonBirthRow, 'bornDate'>) {
  const [date = '', time] = String(bornDate ?? '')
    .trim()
    .split(' ');
  const [year, month, day] = date.split('-').map(Number);
  return { year, month, day, time };
}

export function hasBirthDate(row: Pick<PersonBirthRow, 'bornDate'>): boolean {
  const { year, month, day } = readBornDate(row);
  return Boolean(year && month && day);
}

/** Other programs stored births whose hour is not known, with a date only. */
export const hasBirthTime = (row: Pick<PersonBirthRow, 'bornDate'>): boolean =>
  hasBirthDate(row) && Boolean(readBornDate(row).time);

/**
 * The birth for a stored person's charts. Undefined without a full date, because a chart of any
 * other day would be wrong. An unknown hour becomes 12:00, which must not be stored.
 */
export const birthOfRow = (row: PersonBirthRow): PersonInput | undefined =>
  hasBirthDate(row) ? personRowToInput(row) : undefined;

/** Fills in defaults for what is missing, as a form needs them. */
export function personRowToInput(row: PersonBirthRow): PersonInput {
  const { year, month, day, time } = readBornDate(row);
  const [hour, minute] = (time || '12:00').split(':').map(Number);
  const person: PersonInput = {
    name: String(row.name ?? ''),
    gender: row.gender === 0 ? 'female' : 'male',
    year: year || 2000,
    month: month || 1,
    day: day || 1,
    hour: hour || 0,
    minute: minute || 0,
    dateType: row.dateType === 'CN' ? 'lunar' : 'solar',
    isLeap: row.monthType === 'RUN',
  };
  if (hasBirthDate(row) && !time) person.isHourUnknown = true;
  // Old rows may hold coordinates as text, which are ignored.
  if (typeof row.longitude === 'number') person.longitude = row.longitude;
  if (typeof row.latitude === 'number') person.latitude = row.latitude;
  if (row.city) person.cityName = String(row.city);
  return person;
}

/** A row of another program may have no sex. It reads 男, because its charts are cast for a man. */
export const genderText = ({ gender }: Pick<PersonBirthRow | PersonInput, 'gender'>): string =>
  gender === 0 || gender === 'female' ? '女' : '男';
