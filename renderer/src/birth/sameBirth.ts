import type { PersonInput } from './types';

const BIRTH_FIELDS = [
  'gender',
  'year',
  'month',
  'day',
  'hour',
  'minute',
  'dateType',
  'longitude',
  'latitude',
] as const;

/** Whether both persons have the same birth, and so the same chart. */
export function sameBirth(a: PersonInput, b: PersonInput): boolean {
  return BIRTH_FIELDS.every((field) => a[field] === b[field]) && !a.isLeap === !b.isLeap;
}
