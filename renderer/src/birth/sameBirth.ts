import type { PersonInput } from './types';

const CLOCK_FIELDS = ['gender', 'year', 'month', 'day', 'hour', 'minute', 'dateType'] as const;
const BIRTH_FIELDS = [...CLOCK_FIELDS, 'longitude', 'latitude'] as const;

/** Whether both persons have the same birth, and so the same chart. */
export function sameBirth(a: PersonInput, b: PersonInput): boolean {
  return BIRTH_FIELDS.every((field) => a[field] === b[field]) && !a.isLeap === !b.isLeap;
}

/**
 * The same text for the same birth by the clock. It is stored with questions, so it must stay as it
 * is.
 */
export const clockKey = (person: PersonInput): string =>
  [...CLOCK_FIELDS.map((field) => person[field]), person.isLeap ? 'leap' : ''].join(' ');
