import type { BirthRow, PersonRecord, PersonRow } from '@vondrel/bridge';
import { TianGanCollection, WuXingJuCollection, YIN } from '@vondrel/engine';
import { buildInput } from '../birth/birthInput';
import { eightCharOf } from '../birth/eightChar';
import { birthOfRow } from '../birth/personInput';
import type { PersonInput } from '../birth/types';
import { ensureEngineInit } from '../charts/engineConfig';
import type { Settings } from '../settings/types';

/**
 * The row with what the lists of the archive say of the birth, as its charts show it. Undefined
 * without a full date, and for a date that the calendar does not know.
 */
export function statedBirth(
  row: Omit<BirthRow, 'mingDizhi' | 'ziweiDizhi'>,
  settings: Settings,
): BirthRow | undefined {
  const person = birthOfRow(row);
  if (!person) return undefined;
  try {
    const bazi = eightCharOf(person, settings).getPillars().join('');
    return { ...row, bazi, ...branchesOf(person, settings) };
  } catch {
    return undefined;
  }
}

/** Where 命宫 and 紫微 stand. The rest of the chart would take ten times as long. */
function branchesOf(person: PersonInput, settings: Settings) {
  ensureEngineInit(settings);
  const { mingPalaceDizhi: ming, arrangeCharParam } = buildInput(person).createArrangeCharContext();
  const { year, day } = arrangeCharParam;
  // From 寅 on, the palaces have the stems of the year's months.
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

/** Stores a changed person together with what the lists say of the new birth. */
export async function changePerson(
  stored: PersonRow,
  { record }: { record: PersonRecord },
  settings: Settings,
): Promise<void> {
  const birth = statedBirth({ ...stored, ...record }, settings);
  // All at once, carried out in this order: nothing is lost with a window that closes now.
  const [found] = await Promise.all([
    desk.db.getPerson(stored.uid),
    desk.db.updatePerson(stored.uid, record),
    birth && desk.db.stateBirths([birth]),
  ]);
  // Deleted in another window, or another archive was opened there.
  if (!found) throw new Error('这份档案已不存在');
}
