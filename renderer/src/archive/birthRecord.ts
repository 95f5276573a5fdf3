import type { PersonRecord, PersonRow } from '@vondrel/bridge';
import { eightCharOf } from '../birth/eightChar';
import { personRowToInput } from '../birth/personInput';
import type { PersonInput } from '../birth/types';
import { buildChart } from '../charts/ziwei/arrange';
import type { ChartData } from '../charts/ziwei/types';
import { reportError } from '../lib/reportError';
import type { Settings } from '../settings/types';

/* What the lists of the archive say of a birth, as its charts show it. */

export const pillarsOf = (person: PersonInput, settings: Settings): string =>
  eightCharOf(person, settings).getPillars().join('');

/** The branches of 命宫 and of 紫微. */
export function palacesOf({ palaces }: ChartData): readonly [string, string] | undefined {
  const ming = palaces.find((palace) => palace.ming);
  const ziwei = palaces.find(({ mainStars }) => mainStars.some(({ name }) => name === '紫微'));
  return ming && ziwei && [ming.dizhi, ziwei.dizhi];
}

/**
 * Stores a changed person. What was known of the former birth goes with it: as much is said of the
 * new one, so that no list and no search misses somebody until the chart is opened again.
 */
export async function changePerson(
  { uid, bazi }: PersonRow,
  { person, record }: { person: PersonInput; record: PersonRecord },
  settings: Settings,
): Promise<void> {
  // Both at once, answered in this order: the change is not lost with a window that closes now.
  const [stats] = await Promise.all([
    desk.db.listPersonStats().catch(() => []),
    desk.db.updatePerson(uid, record),
  ]);
  const hadPalaces = stats.some((stat) => stat.uid === uid);
  try {
    if (bazi && record.bazi === '')
      await desk.db.updatePersonBazi(uid, pillarsOf(person, settings));
    const palaces = hadPalaces && palacesOf(buildChart(person, undefined, settings));
    if (palaces) await desk.db.upsertPersonStat(uid, ...palaces);
  } catch (error) {
    reportError('档案未能按新的生辰更新', error, { uid });
  }
}

/** The page answers in between: a chart takes a fraction of a millisecond, and there may be thousands. */
const AT_A_TIME = 25;

/** After the user chose another rule: the lists follow without every chart being opened again. */
export async function restateBirths(settings: Settings): Promise<void> {
  const [persons, stats] = await Promise.all([desk.db.listPersons(), desk.db.listPersonStats()]);
  const known = new Map(
    stats.map(({ uid, mingDizhi, ziweiDizhi }) => [uid, [mingDizhi, ziweiDizhi]]),
  );
  for (const [i, row] of persons.entries()) {
    if (i % AT_A_TIME === 0) await new Promise((resolve) => setTimeout(resolve));
    const person = personRowToInput(row);
    if (!row.uid) continue;
    try {
      const bazi = row.bazi && pillarsOf(person, settings);
      if (bazi !== row.bazi) await desk.db.updatePersonBazi(row.uid, bazi ?? '');
      const stored = known.get(row.uid);
      const palaces = stored && palacesOf(buildChart(person, undefined, settings));
      if (palaces && String(palaces) !== String(stored)) {
        await desk.db.upsertPersonStat(row.uid, ...palaces);
      }
    } catch (error) {
      reportError('档案未能按新的规则更新', error, { uid: row.uid });
    }
  }
}
