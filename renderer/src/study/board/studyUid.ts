import type { ChartTab } from '../../app';

/** Names a chart in the keys of its notes: the saved person, else the name and day of birth. */
export function studyUid({ uid, name, person }: ChartTab): string {
  return uid ?? `${name}_${person.year}${person.month}${person.day}`;
}
