/*
 * Reduces four loosely typed fields to one canonical text each, joins them and hashes the result,
 * so the key depends on the normalised values and not on their spelling. Input that can't be read
 * becomes a fixed value and doesn't throw.
 */
import { createHash } from 'node:crypto';
import type { PersonRow } from '@vondrel/bridge';
import { twoDigits } from '@vondrel/bridge';

type Part = string | number | null | undefined;

export interface ChartKeyPerson {
  name?: Part;
  gender?: Part;
  bornDate?: Part;
  dateType?: Part;
}

/**
 * Identifies a chart on every device. Persons with the same name, gender, birth day and calendar
 * share a key.
 */
export function buildChartKey({ name, gender, bornDate, dateType }: ChartKeyPerson): string {
  // The order of the parts and the separator belong to the key: changing either gives existing
  // charts other keys.
  const parts = [
    normalizeName(name),
    normalizeGender(gender),
    normalizeBornYmd(bornDate),
    normalizeDateType(dateType),
  ];
  return createHash('sha1').update(parts.join('|'), 'utf8').digest('hex');
}

export function chartKeyFromPerson(
  person: Pick<PersonRow, 'name' | 'gender' | 'bornDate' | 'dateType'>,
): string {
  return buildChartKey(person);
}

function normalizeName(name: Part): string {
  return String(name ?? '')
    .replace(/\s+/g, '')
    .toLowerCase();
}

function normalizeGender(gender: Part): string {
  if (typeof gender === 'number') return gender === 1 ? '1' : '0';
  const word = (gender ?? '').trim().toLowerCase();
  if (['1', 'male', 'mail', 'm'].includes(word)) return '1';
  return ['0', 'female', 'femail', 'f'].includes(word) ? '0' : '';
}

function normalizeBornYmd(bornDate: Part): string {
  const text = String(bornDate ?? '');
  const [, year, month, day] = /(\d{4})\D+(\d{1,2})\D+(\d{1,2})/.exec(text) ?? [];
  if (year && month && day) return year + twoDigits(month) + twoDigits(day);
  // Reached when no separators split the date: '199005030800' gives '19900503', so a time after
  // the day is dropped. With fewer than eight digits the part stays empty.
  const digits = text.replace(/\D/g, '');
  return digits.length >= 8 ? digits.slice(0, 8) : '';
}

function normalizeDateType(dateType: Part): string {
  if (typeof dateType === 'number') return dateType === 1 ? 'LUNAR' : 'SOLAR';
  return ['1', 'LUNAR', 'CN'].includes((dateType ?? '').trim().toUpperCase()) ? 'LUNAR' : 'SOLAR';
}
