import type { PersonRow } from '@vondrel/bridge';
import { type BirthTimeState, defaultBirthTime } from '../../birth/birthTime';
import { hasBirthDate } from '../../birth/personInput';
import { findPlace } from '../places/places';

/** The state of the person dialog. It is also remembered for the next new person. */
export interface PersonForm {
  name: string;
  gender: 'male' | 'female';
  /** The hour is empty if it is not known. */
  time: BirthTimeState;
  /** 真太阳时 */
  solarOn: boolean;
  /** Empty until the user chooses a place. */
  province: string;
  citySel: string;
  groupId: number | null;
}

export const NO_PLACE = { province: '', citySel: '' };

export const emptyForm = (): PersonForm => ({
  name: '',
  gender: 'male',
  time: defaultBirthTime(),
  solarOn: false,
  ...NO_PLACE,
  groupId: null,
});

/** Fills the form from a stored person. Old rows may lack any part of the date. */
export function formOfRow(row: PersonRow): PersonForm {
  const [date = '', time] = String(row.bornDate ?? '').split(' ');
  const [year, month, day] = date.split('-').map(Number);
  const [hour, minute] = (time || '12:00').split(':').map(Number);
  const isHourUnknown = hasBirthDate(row) && !time;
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
      hour: isHourUnknown ? '' : String(Number.isFinite(hour) ? hour : 12),
      minute: String(minute || 0),
      lunarMonth: isLunar && row.monthType === 'RUN' ? -monthNumber : monthNumber,
    },
    solarOn: hasPlace(row),
    ...(hasPlace(row) ? findPlace(row.city ?? '') : NO_PLACE),
    groupId: row.groupId,
  };
}

/** Old rows may have a longitude as text, which charts don't use. */
export const hasPlace = (row: PersonRow): row is PersonRow & { longitude: number } =>
  typeof row.longitude === 'number';

/** Four pillars already contain the final hour, so true solar time doesn't apply. */
export const usesPlace = ({ solarOn, time }: PersonForm): boolean =>
  solarOn && time.mode !== 'bazi';
