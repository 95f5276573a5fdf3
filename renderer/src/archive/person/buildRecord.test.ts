/*
 * Checks how `buildRecord` turns the person form into chart input and a database record, and how
 * `formOfRow` fills the form from a row. New persons go through `added`, which starts from the
 * empty form. Edits go through `edited`, which uses one row both to fill the form and as the
 * stored person, so only the given change differs. Both end in `built`, which throws the refusal
 * text when the form is not accepted.
 */
import type { PersonRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import type { BirthTimeState, Pillars } from '../../birth/birthTime';
import { buildRecord } from './buildRecord';
import { emptyForm, formOfRow, type PersonForm } from './personForm';

/**
 * A change may name single fields of `time`. `built` merges them one level deeper, since a plain
 * spread would replace the whole birth time.
 */
type Change = Partial<Omit<PersonForm, 'time'>> & { time?: Partial<BirthTimeState> };

/** Builds the record from a changed form. */
function built(form: PersonForm, change: Change, stored?: PersonRow) {
  const answer = buildRecord(
    { ...form, ...change, time: { ...form.time, ...change.time } },
    stored,
  );
  // Throwing narrows the type to the accepted answer and lets the refusal table match the message
  // with `toThrow`.
  if (!answer.ok) throw new Error(answer.error);
  return answer;
}
/**
 * The spaces around the name show that it is trimmed. A change is spread last, so it can replace
 * the name too.
 */
const added = (change: Change) => built(emptyForm(), { name: ' 张三 ', ...change });

/**
 * The longitude is 87.6, while the city table has 87.617. A place that was kept can therefore be
 * told from one that was read from the table again.
 */
const stored: PersonRow = {
  id: 1,
  uid: 'u',
  groupId: 2,
  name: '李四',
  gender: 0,
  bornDate: '1990-05-29 08:07',
  bazi: '庚午辛巳乙卯庚辰',
  dateType: 'CN',
  monthType: 'RUN',
  city: '乌鲁木齐',
  longitude: 87.6,
  latitude: 43.8,
  remark: '',
  source: 'legacy',
  fateCode: '',
  createTime: '',
  updateTime: '',
};
const edited = (row: Partial<PersonRow>, change: Change) => {
  const before = { ...stored, ...row };
  return built(formOfRow(before), change, before);
};

const URUMQI = { solarOn: true, province: '新疆', citySel: '乌鲁木齐' };

test('a lunar birth in a leap month with a birthplace', () => {
  // A negative lunar month is a leap month: -4 becomes month 4 with `RUN` in the record and
  // `isLeap` in the chart input. The hour is left out, so 12:00 comes from the default time of the
  // empty form.
  const time = { mode: 'lunar', year: '2020', lunarMonth: -4, day: '9' } as const;
  const { record, person } = added({ time, groupId: 3, ...URUMQI });
  expect(record).toEqual({
    groupId: 3,
    name: '张三',
    gender: 1,
    bornDate: '2020-04-09 12:00',
    dateType: 'CN',
    monthType: 'RUN',
    city: '新疆乌鲁木齐',
    longitude: 87.617,
    latitude: 43.793,
  });
  expect(person).toEqual({
    name: '张三',
    gender: 'male',
    year: 2020,
    month: 4,
    day: 9,
    hour: 12,
    minute: 0,
    dateType: 'lunar',
    isLeap: true,
    cityName: '新疆乌鲁木齐',
    longitude: 87.617,
    latitude: 43.793,
  });
});

test('four pillars are stored with the time that they stand for', () => {
  // Destructuring splits each text of two characters into stem and branch.
  const pillars = ['甲子', '丙寅', '己巳', '甲子'].map(([gan, zhi]) => ({ gan, zhi }));
  const time = { mode: 'bazi' as const, pillars: pillars as unknown as Pillars };
  const { record, person } = added({ time, ...URUMQI });
  const { bornDate, dateType, bazi } = record;
  expect({ bornDate, dateType, bazi }).toEqual({
    bornDate: '1984-02-05 00:00',
    dateType: 'EN',
    bazi: '甲子丙寅己巳甲子',
  });
  // True solar time at that place could move the birth to another day.
  expect([record, person].map(({ longitude }) => longitude)).toEqual([undefined, undefined]);
});

// Each row breaks one check and leaves the rest valid. In the last one the province has no chosen
// city, and a new person has no stored place to fall back on.
test.each<[Change, string]>([
  [{ name: '  ' }, '请输入姓名'],
  [{ time: { hour: '24' } }, '请检查出生时辰（时 0-23，分 0-59）'],
  [{ time: { month: '2', day: '30' } }, '公历日期无效，请检查月份天数'],
  [{ solarOn: true, province: '新疆' }, '请选择出生城市，或不使用真太阳时'],
])('%j is refused', (change, error) => {
  expect(() => added(change)).toThrow(error);
});

test('a stored person is shown in the form as entered', () => {
  // The row names the city alone, and the province is found from the table. `08:07` passes through
  // numbers, so the form shows 8 and 7.
  expect(formOfRow(stored)).toMatchObject({
    gender: 'female',
    time: { mode: 'lunar', year: '1990', lunarMonth: -5, day: '29', hour: '8', minute: '7' },
    solarOn: true,
    province: '新疆',
    citySel: '乌鲁木齐',
    groupId: 2,
  });
  // With only a year, month and day become 1, and `RUN` makes the month -1. The hour is 12 rather
  // than empty, because an hour counts as unknown only if there is a full date. Without a
  // longitude the city is not looked up.
  const bare = formOfRow({ ...stored, bornDate: '1990', longitude: null });
  const time = { year: '1990', lunarMonth: -1, day: '1', hour: '12', minute: '0' };
  expect(bare).toMatchObject({ time, solarOn: false, province: '' });
});

/**
 * Nulls are sent explicitly, because a field that is absent from the record keeps its stored
 * value.
 */
const CLEARED = { city: '', longitude: null, latitude: null };
const SABAH = { city: '沙巴', longitude: 116.1, latitude: 5.9 };

/** The fields that an edit sends in addition to name, gender, group and date. */
test.each<[string, Partial<PersonRow>, Change, object]>([
  ['a new name keeps date, place and characters', {}, { name: '李五' }, {}],
  ['another hour drops the characters', {}, { time: { hour: '9' } }, { bazi: '' }],
  ['another month of the same number does too', {}, { time: { lunarMonth: 5 } }, { bazi: '' }],
  ['no true solar time clears the place', {}, { solarOn: false }, { ...CLEARED, bazi: '' }],
  [
    'another city',
    {},
    { province: '北京', citySel: '北京' },
    { city: '北京', longitude: 116.407, latitude: 39.904, bazi: '' },
  ],
  ['a place that no table has stays', SABAH, { name: '李五' }, {}],
  ['a city without a longitude stays', { longitude: null }, { name: '李五' }, {}],
  [
    'without a birth date the characters stay, whatever the place',
    { bornDate: '', monthType: 'NORMAL' },
    { solarOn: false },
    { ...CLEARED, bazi: stored.bazi },
  ],
  [
    'without an hour the three pillars stay, whatever the place',
    { bornDate: '1990-05-29', bazi: '庚午辛巳乙卯' },
    { solarOn: false },
    { ...CLEARED, bazi: '庚午辛巳乙卯' },
  ],
])('an edit: %s', (_what, row, change, sent) => {
  const { record, person } = edited(row, change);
  // `rest` holds what is sent about place and pillars. If the date is unchanged, `dateType` and
  // `monthType` are not sent either.
  const { name, gender, groupId, bornDate, dateType, monthType, ...rest } = record;
  expect(rest).toEqual(sent);
  // Open charts must use the same longitude as the stored row.
  const { longitude } = { ...stored, ...row, ...record };
  // Laying the record over the row gives the values after saving. A new name sends no longitude,
  // so 87.6 stays; Beijing sends 116.407; a cleared place gives null, which is undefined for the
  // chart.
  expect(person.longitude).toBe(longitude ?? undefined);
});

// Entering 12 is the subtle case: charts already take 12:00 for an unknown hour, so comparing the
// times alone would find no change and keep the bare date.
test.each<[Change, string]>([
  [{ name: '李五' }, '1990-05-29'],
  [{ time: { day: '28' } }, '1990-05-28'],
  [{ time: { hour: '9' } }, '1990-05-29 09:00'],
  [{ time: { hour: '12' } }, '1990-05-29 12:00'],
])('an unknown hour stays unknown until it is entered: %j', (change, bornDate) => {
  expect(edited({ bornDate: '1990-05-29' }, change).record.bornDate).toBe(bornDate);
});
