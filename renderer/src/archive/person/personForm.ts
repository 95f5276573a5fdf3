import type { PersonRow } from '@vondrel/bridge';
import { type BirthTimeState, defaultBirthTime } from '../../birth/birthTime';
import { findPlace } from '../places/places';

/** What the person dialog holds; also what it remembers of a new person. */
export interface PersonForm {
  name: string;
  gender: 'male' | 'female';
  time: BirthTimeState;
  /** 真太阳时 */
  solarOn: boolean;
  /** Empty until chosen. */
  province: string;
  citySel: string;
  groupId: number | null;
}

export const NO_PLACE = { solarOn: false, province: '', citySel: '' };

export const emptyForm = (): PersonForm => ({
  name: '',
  gender: 'male',
  time: defaultBirthTime(),
  ...NO_PLACE,
  groupId: null,
});

/** A stored person as it was entered; old rows may lack any part of the date. */
export function formOfRow(row: PersonRow): PersonForm {
  const [date = '', time] = String(row.bornDate ?? '').split(' ');
  const [year, month, day] = date.split('-').map(Number);
  const [hour, minute] = (time || '12:00').split(':').map(Number);
  const monthNumber = month || 1;
  const isLunar = row.dateType === 'CN';
  return {
    name: row.name ?? '',
    gender: row.gender === 0 ? 'female' : 'male',
    time: {
      ...defaultBirthTime(),
      mode: isLunar ? 'lunar' : 'solar',
      year: String(year || 2000),
      month: String(monthNumber),
      day: String(day || 1),
      hour: String(Number.isFinite(hour) ? hour : 12),
      minute: String(minute || 0),
      lunarMonth: isLunar && row.monthType === 'RUN' ? -monthNumber : monthNumber,
    },
    solarOn: hasPlace(row),
    ...(hasPlace(row) ? findPlace(row.city ?? '') : { province: '', citySel: '' }),
    groupId: row.groupId,
  };
}

/** Old rows may hold a longitude as text, which is no place. */
export const hasPlace = (row: PersonRow): row is PersonRow & { longitude: number } =>
  typeof row.longitude === 'number';

/** Four pillars name the hour itself: no sun moves it. */
export const usesPlace = ({ solarOn, time }: PersonForm): boolean =>
  solarOn && time.mode !== 'bazi';
