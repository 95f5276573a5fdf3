import type { BirthRow, PersonChange, PersonRecord, PersonRow } from '@vondrel/bridge';
import { TianGanCollection, WuXingJuCollection, YIN } from '@vondrel/engine';
import { buildInput } from '../birth/birthInput';
import { eightCharOf } from '../birth/eightChar';
import { birthOfRow, hasBirthTime } from '../birth/personInput';
import type { PersonInput } from '../birth/types';
import { ensureEngineInit } from '../charts/engineConfig';
import type { Settings } from '../settings/types';

/**
 * Adds the columns that the lists of the archive show: the eight characters and the branches of
 * 命宫 and 紫微. Undefined without a full date and an hour, or if the calendar has no such date.
 */
export function statedBirth(
  row: Omit<BirthRow, 'mingDizhi' | 'ziweiDizhi'>,
  settings: Settings,
): BirthRow | undefined {
  const person = hasBirthTime(row) ? birthOfRow(row) : undefined;
  if (!person) return undefined;
  try {
    const bazi = eightCharOf(person, settings).getPillars().join('');
    return { ...row, bazi, ...branchesOf(person, settings) };
  } catch {
    return undefined;
  }
}

/** The branches of 命宫 and 紫微. Arranging the whole chart would take ten times as long. */
function branchesOf(person: PersonInput, settings: Settings) {
  ensureEngineInit(settings);
  const { mingPalaceDizhi: ming, arrangeCharParam } = buildInput(person).createArrangeCharContext();
  const { year, day } = arrangeCharParam;
  // Starting at 寅, the palaces have the stems of the year's months (五虎遁).
  const month = ((ming.index - YIN.index + 12) % 12) + 1;
  const bureau = WuXingJuCollection.calWuXingJu(
    TianGanCollection.calMonthTianGan(year, month),
    ming,
  );
  return {
    mingDizhi: ming.name,
    ziweiDizhi: WuXingJuCollection.calZiWeiDizhi(bureau, day).name,
  };
}

/**
 * Stores a changed person, updates the columns that the lists show, and returns the new row.
 * `stored` is the row as it was when the user began.
 */
export async function changePerson(
  stored: PersonRow,
  { record }: { record: PersonRecord },
  settings: Settings,
): Promise<PersonRow> {
  const birth = statedBirth({ ...stored, ...record }, settings);
  // Sent together and carried out in this order, so nothing is lost if the window closes now.
  const [, , row] = await Promise.all([
    desk.db.updatePerson(stored.uid, changesOf(record, stored)),
    birth && desk.db.stateBirths([birth]),
    desk.db.getPerson(stored.uid),
  ]);
  // The person was deleted in another window.
  if (!row) throw new Error('这份档案已不存在');
  return row;
}

/**
 * Only what the user has changed, because another window may have changed the rest meanwhile. A new
 * date is stored with its calendar, and the record has pillars only if they must be stored, too.
 */
function changesOf(record: PersonRecord, stored: PersonRow): PersonChange {
  const together = ['bazi', ...(record.dateType ? ['bornDate', 'dateType', 'monthType'] : [])];
  const isChanged = ([column, value]: [string, unknown]) =>
    together.includes(column) || value !== stored[column as keyof PersonRecord];
  return Object.fromEntries(Object.entries(record).filter(isChanged));
}
