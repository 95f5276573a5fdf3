/*
 * Checks the export and import of persons on a database in a temporary store, set up anew before
 * each test. Persons go in through the DAO, an export writes persons.txt, and the assertions look
 * at that text or at the rows an import adds; the padding test calls the cipher directly. The
 * encrypted format needs person-file.json in the user data folder, which just the first test
 * writes. The clock stands still unless a test moves it, so time stamps can be compared exactly.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { addPerson, listPersons } from '../db/dao/persons';
import { setSetting } from '../db/dao/settings';
import { initDbAt } from '../db/opening';
import { aesCbcDecryptLegacy, aesCbcEncryptLegacy } from './personCipher';
import { exportPersons, exportPersonsPlain, importPersons } from './personFiles';
import { tempStore } from '../db/tempStore';

let store: ReturnType<typeof tempStore>;
let file: string;
const keys = { key: '0123456789abcdef', iv: 'fedcba9876543210' };

beforeEach(() => {
  // Months count from 0, so this is 2026-10-08 04:05:06 UTC. Timers other than Date keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 9, 8, 4, 5, 6) });
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  store = tempStore();
  // The folder has to exist before the database is opened in it.
  mkdirSync(store.userData);
  initDbAt(join(store.userData, 'a.db'));
  file = join(store.temp, 'persons.txt');
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  store.remove();
});

test('the exchange file brings back the nine fields of its format', () => {
  // JSON.parse rejects a leading U+FEFF, so this passes only because personFileKeys trims the text
  // first.
  writeFileSync(join(store.userData, 'person-file.json'), `\uFEFF${JSON.stringify(keys)}`);
  // The group and the longitude have no place in the format and must come back as null.
  addPerson({
    name: '甲',
    gender: 0,
    bornDate: '1990-01-05 08:30',
    dateType: 'CN',
    monthType: 'RUN',
    bazi: '己巳丁丑壬寅甲辰',
    city: '北京',
    remark: '记',
    groupId: 1,
    longitude: 116.4,
  });
  // The comma in the remark isn't quoted, so on import 一 becomes the remark and 二 lands in the
  // next field, createTime.
  addPerson({ name: '乙', gender: 1, bornDate: '1991-02-03 10:00', remark: '一,二' });
  expect(exportPersons(file)).toBe(2);
  // One minute later, an import stamps updateTime with 04:06:06, while createTime still comes from
  // the file.
  vi.setSystemTime(Date.now() + 60_000);
  const [line] = readFileSync(file, 'utf8').split('\n');
  // Adds blank lines and two broken ones. Twenty Base64 characters give 15 bytes and AAAA gives 3,
  // neither a whole block, so decryption throws and the import skips them.
  writeFileSync(file, `${readFileSync(file, 'utf8')}\r\n\r\n${line?.slice(0, 20)}\nAAAA\n`);
  expect(importPersons(file)).toBe(2);

  const imported = listPersons().filter(({ source }) => source === 'import');
  const common = { groupId: null, longitude: null, updateTime: '2026-10-08 04:06:06' };
  expect(imported.reverse()).toMatchObject([
    {
      name: '甲',
      gender: 0,
      bornDate: '1990-01-05 08:30',
      dateType: 'CN',
      monthType: 'RUN',
      bazi: '己巳丁丑壬寅甲辰',
      city: '北京',
      remark: '记',
      createTime: '2026-10-08 04:05:06',
      ...common,
    },
    {
      name: '乙',
      gender: 1,
      dateType: 'EN',
      monthType: 'NORMAL',
      remark: '一',
      createTime: '二',
      ...common,
    },
  ]);
  // Nothing is matched against existing rows: 2 added persons and two imports of 2 make 6.
  expect(importPersons(file)).toBe(2);
  expect(listPersons()).toHaveLength(6);
});

test('without configured keys only the plain list is written, in which a spreadsheet finds no formula', () => {
  addPerson({
    name: '甲',
    gender: 1,
    bornDate: '1990-01-05 08:30',
    remark: '=一,"二"',
    dateType: 'CN',
  });
  // The keys are a default argument, evaluated before the body, so the error comes before any file
  // is read or written.
  expect(() => exportPersons(file)).toThrow('尚未配置命盘交换文件的密钥');
  expect(() => importPersons(file)).toThrow('尚未配置命盘交换文件的密钥');
  // 04:05:06 UTC becomes 12:05:06 in the list. The remark first gets an apostrophe because of its
  // equals sign, then quotes because of its comma, with the inner quotes doubled.
  vi.stubEnv('TZ', 'Asia/Shanghai');
  expect(exportPersonsPlain(file)).toBe(1);
  expect(readFileSync(file, 'utf8')).toBe(
    '\uFEFF姓名,性别,出生日期,日期类型,闰月,八字,城市,备注,创建时间\n甲,男,1990-01-05 08:30,农历,否,,,"\'=一,""二""",2026-10-08 12:05:06',
  );
});

test('a person without a sex is written as the charts take it', () => {
  // The cast lets null past the type of gender. Anything but 0 is written as 男.
  for (const gender of [0, 1, null] as number[])
    addPerson({ name: '甲', gender, bornDate: '1990-01-05 08:30' });
  exportPersonsPlain(file);
  const [, ...lines] = readFileSync(file, 'utf8').split('\n');
  expect(lines.map((line) => line.split(',')[1])).toEqual(['女', '男', '男']);
});

test('a line is padded to whole blocks and no further', () => {
  const { key, iv } = keys;
  // Lengths count UTF-8 bytes: 17 fill two blocks, and four Chinese characters of 3 bytes each
  // make 12, padded to 16. An empty text has no block at all.
  for (const [text, bytes] of [
    ['a'.repeat(16), 16],
    ['a'.repeat(17), 32],
    ['', 0],
    ['紫微斗数', 16],
  ] as const) {
    const line = aesCbcEncryptLegacy(text, key, iv);
    expect(Buffer.from(line, 'base64')).toHaveLength(bytes);
    expect(aesCbcDecryptLegacy(line, key, iv)).toBe(text);
  }
  // Made with: printf 'abcdefghijklmnop' | openssl enc -aes-128-cbc -nopad -K 3031… -iv 6665… -a
  expect(aesCbcEncryptLegacy('abcdefghijklmnop', key, iv)).toBe('VwYMLG+ve4rDNUscv/f1og==');
});

test('the plain list has the characters in which the pages are shown, but names as they are', () => {
  // The remark repeats the name, which must stay unchanged there too, while 发财 beside it is
  // converted.
  addPerson({ name: '于谦', gender: 1, bornDate: '1990-01-05 08:30', remark: '于谦发财' });
  setSetting('app.complex', '1');
  exportPersonsPlain(file);
  const [header, person] = readFileSync(file, 'utf8').split('\n');
  expect(header).toContain('性別,出生日期');
  expect(person).toMatch(/^于谦,男,.*公曆.*,于谦發財,/);
});
