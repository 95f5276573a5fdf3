import type { PersonRecord, PersonRow, Refusal } from '@vondrel/bridge';
import { hasBirthDate, hasBirthTime, personRowToInput } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { resolveBirthTime } from '../../birth/birthTime';
import { storedBirth } from '../../birth/storedBirth';
import { findPlace, placeOf } from '../places/places';
import { hasPlace, type PersonForm, usesPlace } from './personForm';

/** The fields of the form that are stored as they are: `record` must have each of them. */
type Entered = keyof PersonForm & keyof PersonRecord;

export interface BuiltPerson {
  ok: true;
  /** Input for the charts. */
  person: PersonInput;
  /** Values for the database. */
  record: PersonRecord;
}

/** The field that is invalid, and the reason. */
export interface RefusedEntry extends Refusal {
  entry: 'name' | 'time' | 'place';
}

type ChartPlace = Pick<PersonInput, 'longitude' | 'latitude' | 'cityName'>;
type StoredPlace = Pick<PersonRecord, 'city' | 'longitude' | 'latitude'>;

/**
 * `stored` is the row that is edited. Fields that the user has not changed keep their stored
 * values. The eight characters are cleared if the time has changed.
 */
export function buildRecord(form: PersonForm, stored?: PersonRow): BuiltPerson | RefusedEntry {
  const name = form.name.trim();
  if (!name) return { ok: false, entry: 'name', error: '请输入姓名' };
  if (!(Number(form.time.hour) <= 23 && Number(form.time.minute) <= 59)) {
    return { ok: false, entry: 'time', error: '请检查出生时辰（时 0-23，分 0-59）' };
  }
  // Charts take 12:00 for an unknown hour, which is not stored.
  const hasHour = form.time.mode === 'bazi' || form.time.hour !== '';
  const born = resolveBirthTime(hasHour ? form.time : { ...form.time, hour: '12', minute: '0' });
  if (!born.ok) return { ...born, entry: 'time' };

  const { isLeap, bazi, ...moment } = born.value;
  const place = choosePlace(form, stored);
  // By the clock, the chart could have another hour than the user expects.
  if (!place) return { ok: false, entry: 'place', error: '请选择出生城市，或不使用真太阳时' };
  const person: PersonInput = {
    name,
    gender: form.gender,
    ...moment,
    ...(moment.dateType === 'lunar' && { isLeap }),
    ...place.chart,
  };
  const before = stored && personRowToInput(stored);
  const isHourNew = hasHour && stored && hasBirthDate(stored) && !hasBirthTime(stored);
  const isSameDate = before && !isHourNew && sameDate(before, person);
  const keptDate = isSameDate ? stored.bornDate : undefined;
  const record: PersonRecord & Required<Pick<PersonRecord, Entered>> = {
    groupId: form.groupId,
    name,
    gender: form.gender === 'male' ? 1 : 0,
    ...(keptDate === undefined ? storedBirth(born.value, hasHour) : { bornDate: keptDate }),
    ...place.record,
  };
  if (bazi !== undefined) record.bazi = bazi;
  // Without a date or an hour, the stored pillars can't be computed again.
  else if (stored && keptDate !== undefined && !hasBirthTime(stored)) record.bazi = stored.bazi;
  else if (before && (keptDate === undefined || before.longitude !== person.longitude)) {
    record.bazi = '';
  }
  return { ok: true, person, record };
}

const DATE_FIELDS = ['year', 'month', 'day', 'hour', 'minute', 'dateType'] as const;

function sameDate(a: PersonInput, b: PersonInput): boolean {
  const sameMonth = a.dateType === 'solar' || !a.isLeap === !b.isLeap;
  return sameMonth && DATE_FIELDS.every((field) => a[field] === b[field]);
}

interface ChosenPlace {
  chart: ChartPlace;
  record: StoredPlace;
}

/** Undefined if true solar time lacks its place. */
function choosePlace(form: PersonForm, stored?: PersonRow): ChosenPlace | undefined {
  const kept = stored && hasPlace(stored) ? stored : undefined;
  if (!usesPlace(form)) {
    return { chart: {}, record: kept ? { city: '', longitude: null, latitude: null } : {} };
  }
  const place = placeOf(form.province, form.citySel);
  if (place && !(kept && placeUnchanged(form, kept))) {
    const { city, longitude, latitude } = place;
    return {
      chart: { longitude, latitude, cityName: city },
      record: { city, longitude, latitude },
    };
  }
  if (!kept) return undefined;
  const { longitude, latitude, cityName } = personRowToInput(kept);
  return { chart: { longitude, latitude, cityName }, record: {} };
}

/** Compares names, because older rows may have other coordinates than today's table. */
function placeUnchanged({ province, citySel }: PersonForm, stored: PersonRow): boolean {
  const before = findPlace(stored.city ?? '');
  return before.province === province && before.citySel === citySel;
}
