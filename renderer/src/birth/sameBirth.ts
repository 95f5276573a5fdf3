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

/** The same text for the same birth. It is stored with questions, so it must stay as it is. */
export const birthKey = (person: PersonInput): string =>
  [...BIRTH_FIELDS.map((field) => person[field]), person.isLeap ? 'leap' : ''].join(' ');
