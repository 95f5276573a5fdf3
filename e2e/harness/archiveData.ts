import { mkdirSync } from 'node:fs';
import path from 'node:path';
import type { PersonRow } from '@vondrel/bridge';
import { closeDb, getDb } from '../../main/db/connection';
import { personWriter, upsertPersonStat } from '../../main/db/dao/persons';
import { initDbAt } from '../../main/db/opening';

const STEMS = '甲乙丙丁戊己庚辛壬癸';
const BRANCHES = '子丑寅卯辰巳午未申酉戌亥';
const SURNAMES = '赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦尤许何吕施张孔曹严华金魏陶姜';
const GIVEN =
  '伟芳娜敏静丽强磊军洋勇艳杰娟涛明超秀霞平刚桂英兰玉萍红文斌晨宇轩涵梓浩子欣怡诗雅琪瑞祥';

const two = (value: number) => String(value).padStart(2, '0');
const at = (text: string, index: number) => text[index % text.length] ?? '';

/** A pseudo-random number for the n-th person; each salt gives another one. */
const mixed = (n: number, salt: number) =>
  Math.abs(Math.imul(n + 1, 2654435761) >> (salt % 13)) % 9973;

/** The n-th person, last changed n hours before the first one. */
export function madeUpPerson(n: number): Omit<PersonRow, 'id'> {
  const pick = (salt: number) => mixed(n, salt);
  const time = new Date(Date.UTC(2025, 11, 1) - n * 3_600_000)
    .toISOString()
    .slice(0, 19)
    .replace('T', ' ');
  const hasPlace = n % 3 === 0;
  return {
    uid: `u_${n}`,
    groupId: n % 8 ? (n % 5) + 1 : null,
    name: at(SURNAMES, pick(1)) + at(GIVEN, pick(2)) + (n % 3 ? at(GIVEN, pick(5)) : ''),
    gender: n % 2,
    bornDate: `${1930 + (pick(3) % 90)}-${two(1 + (pick(4) % 12))}-${two(1 + (pick(6) % 28))} ${two(n % 24)}:${two(n % 60)}`,
    bazi: n % 5 ? [7, 8, 9, 10].map((salt) => pillar(pick(salt))).join('') : '',
    dateType: n % 4 ? 'EN' : 'CN',
    monthType: 'NORMAL',
    city: hasPlace ? '新疆乌鲁木齐' : '',
    longitude: hasPlace ? 87.617 : null,
    latitude: hasPlace ? 43.793 : null,
    remark: '',
    source: 'new',
    fateCode: '',
    createTime: time,
    updateTime: time,
  };
}

export const madeUpPersons = (count: number) =>
  Array.from({ length: count }, (_, n) => madeUpPerson(n));

const pillar = (n: number) => at(STEMS, n) + at(BRANCHES, n);

/**
 * Creates the database before the application starts. One person in ten has no statistics, nor has
 * anybody without a birth date.
 */
export function fillArchive(userData: string, persons: readonly Omit<PersonRow, 'id'>[]): void {
  mkdirSync(userData, { recursive: true });
  initDbAt(path.join(userData, 'tarnel.db'));
  const write = personWriter();
  getDb().transaction(() => {
    persons.forEach((person, n) => {
      write(person);
      if (n % 10 !== 9 && person.bornDate) {
        upsertPersonStat(person.uid, at(BRANCHES, mixed(n, 11)), at(BRANCHES, mixed(n, 12)));
      }
    });
  })();
  closeDb();
}
