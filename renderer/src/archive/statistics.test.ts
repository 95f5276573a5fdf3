/*
 * Checks the counts for the archive statistics with a few partial rows, where missing or
 * unreadable values must be left out or replaced by the birth date.
 */
import type { PersonRow, PersonStatRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { baziWuxing, countArchive } from './statistics';

/**
 * The animal comes from the second character of `bazi` if it is a branch: 己卯 gives 兔 despite the
 * year 2000. 不详 has none, so 2001 gives 蛇. The last two births precede 立春 of 1984 and give 猪.
 */
const persons = [
  { gender: 0, dateType: 'CN', bornDate: '1984-01-01 08:00', bazi: '甲子乙丑丙寅丁卯' },
  { gender: 1, dateType: 'EN', bornDate: '2001-03-01 08:00', bazi: '不详' },
  { gender: null, dateType: null, bornDate: '2000-01-01 08:00', bazi: '己卯' },
  { gender: null, dateType: null, bornDate: '', bazi: null },
  // 立春 of 1984 came at 23:19.
  { gender: 1, dateType: 'EN', bornDate: '1984-02-04 23:18', bazi: '' },
  { gender: 1, dateType: 'CN', bornDate: '1983-12-30 08:00', bazi: '' },
] as unknown as PersonRow[];
const stats = [
  { uid: 'a', mingDizhi: '午', ziweiDizhi: '子' },
  { uid: 'b', mingDizhi: '午', ziweiDizhi: '' },
] as PersonStatRow[];

test('countArchive counts persons by gender, calendar, 生肖, elements and palaces', () => {
  // 木 is 5: four from the first person and one from 己卯.
  expect(countArchive(persons, [], stats)).toEqual({
    total: 6,
    groups: 0,
    male: 5,
    female: 1,
    solar: 4,
    lunar: 2,
    shengxiao: { 鼠: 1, 蛇: 1, 兔: 1, 猪: 2 },
    wuxing: { 金: 0, 木: 5, 水: 1, 火: 2, 土: 2 },
    wuxingCount: 2,
    mingGong: { 午: 2 },
    ziwei: { 子: 1 },
    statCount: 2,
  });
});

test('without a stem or branch there are no elements', () => {
  expect(['', null, '不详'].map(baziWuxing)).toEqual([undefined, undefined, undefined]);
});
