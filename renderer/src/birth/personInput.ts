import type { PersonRow } from '@vondrel/bridge';
import type { PersonInput } from './types';

/** The fields of a stored person that a chart needs; an old row may lack any of them. */
export type PersonBirthRow = Partial<
  Pick<
    PersonRow,
    'name' | 'gender' | 'bornDate' | 'dateType' | 'monthType' | 'city' | 'longitude' | 'latitude'
  >
>;

export function personRowToInput(row: PersonBirthRow): PersonInput {
  const [date = '', time] = String(row.bornDate ?? '').split(' ');
  const [year, month, day] = date.split('-').map(Number);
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
  // Old rows may hold a place as text, which is no place.
  if (typeof row.longitude === 'number') person.longitude = row.longitude;
  if (typeof row.latitude === 'number') person.latitude = row.latitude;
  if (row.city) person.cityName = String(row.city);
  return person;
}
