import { readFileSync } from 'node:fs';
import type { MonthType, PersonRow } from '@vondrel/bridge';
import { getDb } from '../db/connection';
import { listPersonsByCreation, personWriter } from '../db/dao/persons';
import { genUid, localStamp, timeStamp } from '../db/stamps';
import { writeWhole } from '../lib/writeWhole';
import { shownTexts } from '../windows/shownBoxes';
import { aesCbcDecryptLegacy, aesCbcEncryptLegacy, personFileKeys } from './personCipher';

const CSV_HEADER = '姓名,性别,出生日期,日期类型,闰月,八字,城市,备注,创建时间';
/** Without it, spreadsheets on a Chinese Windows read the names as GBK. */
const BYTE_ORDER_MARK = '\uFEFF';
const MONTH_TYPES: Record<string, MonthType> = { 是: 'RUN', 否: 'NORMAL', '': 'EMPTY' };

/** The usual mode of files that users save. */
const SHARED = 0o666;

/** Writes the exchange file of the older program, with one encrypted line for each person. */
export function exportPersons(filePath: string, { key, iv } = personFileKeys()): number {
  const lines = listPersonsByCreation().map((person) =>
    aesCbcEncryptLegacy(rowToContent(person), key, iv),
  );
  writeWhole(filePath, lines.join('\n'), SHARED);
  return lines.length;
}

/** Writes all persons as a list for spreadsheets, with times in the user's time zone. */
export function exportPersonsPlain(filePath: string): number {
  const shown = shownTexts();
  const lines = listPersonsByCreation().map((person) => {
    const { name } = person;
    const createTime = localStamp(person.createTime);
    return fields({ ...person, createTime }, '公历')
      .map((value) => csvCell(shown(value, [name ?? ''])))
      .join(',');
  });
  writeWhole(filePath, BYTE_ORDER_MARK + [shown(CSV_HEADER), ...lines].join('\n'), SHARED);
  return lines.length;
}

/**
 * Adds every person of an exchange file, even if the archive has them already. Skips unreadable
 * lines.
 */
export function importPersons(filePath: string, { key, iv } = personFileKeys()): number {
  const lines = readFileSync(filePath, 'utf8').split('\n');
  const write = personWriter();
  const uids = new Set<string>();
  return getDb().transaction(() => {
    for (const line of lines) {
      const person = line.trim() ? readLine(line, key, iv) : undefined;
      if (!person) continue;
      let uid = genUid('imp');
      while (uids.has(uid)) uid = genUid('imp');
      uids.add(uid);
      write({
        ...person,
        uid,
        groupId: null,
        longitude: null,
        latitude: null,
        source: 'import',
        fateCode: null,
        updateTime: timeStamp(),
      });
    }
    return uids.size;
  })();
}

function readLine(line: string, key: string, iv: string) {
  try {
    return contentToRow(aesCbcDecryptLegacy(line, key, iv));
  } catch {
    return undefined;
  }
}

/**
 * Joins the fields without quoting, as the format demands: a comma in a field shifts the later
 * ones.
 */
function rowToContent(person: PersonRow): string {
  return fields(person, '阳历').join(',');
}

function fields(person: PersonRow, solar: '阳历' | '公历'): string[] {
  return [
    person.name,
    // A row of another program may have no sex. Its charts are cast for a man.
    person.gender === 0 ? '女' : '男',
    person.bornDate,
    person.dateType === 'CN' ? '农历' : solar,
    person.monthType === 'RUN' ? '是' : '否',
    person.bazi,
    person.city,
    person.remark,
    person.createTime,
  ].map((value) => value ?? '');
}

function contentToRow(content: string) {
  const parts = content.split(',');
  if (parts.length < 6) return undefined;
  const [name = '', gender, bornDate = '', dateType, leap = '', bazi = ''] = parts;
  const [city = '', remark = '', createTime = ''] = parts.slice(6);
  return {
    name,
    gender: gender === '女' ? 0 : 1,
    bornDate,
    dateType: dateType === '农历' ? ('CN' as const) : ('EN' as const),
    monthType: MONTH_TYPES[leap] ?? 'NORMAL',
    bazi,
    city,
    remark,
    createTime,
  };
}

/** Spreadsheets treat text that begins with one of these as a formula, even in quotes. */
const FORMULA = /^[=+\-@]/;

function csvCell(value: string): string {
  const text = FORMULA.test(value) ? `'${value}` : value;
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}
