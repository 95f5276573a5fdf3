import type { PersonRecord, PersonRow } from '@vondrel/bridge';
import { eightCharOf } from '../birth/eightChar';
import { birthOfRow, hasBirthDate } from '../birth/personInput';
import { sameBirth } from '../birth/sameBirth';
import type { PersonInput } from '../birth/types';
import { buildChart } from '../charts/ziwei/arrange';
import type { ChartData } from '../charts/ziwei/types';
import { reportError } from '../lib/reportError';
import type { Settings } from '../settings/types';

/* What the lists of the archive say of a birth, as its charts show it. */

const pillarsOf = (person: PersonInput, settings: Settings): string =>
  eightCharOf(person, settings).getPillars().join('');

/** The branches of 命宫 and of 紫微. */
function palacesOf({ palaces }: ChartData): readonly [string, string] | undefined {
  const ming = palaces.find((palace) => palace.ming);
  const ziwei = palaces.find(({ mainStars }) => mainStars.some(({ name }) => name === '紫微'));
  return ming && ziwei && [ming.dizhi, ziwei.dizhi];
}

/**
 * The stored person, if the chart shows their stored birth. It doesn't if the hour was stepped, or
 * the birth was changed in the archive.
 */
async function storedPerson(uid: string, person: PersonInput): Promise<PersonRow | undefined> {
  const stored = await desk.db.getPerson(uid);
  const birth = stored && birthOfRow(stored);
  return birth && sameBirth(birth, person) ? stored : undefined;
}

/** Stores the chart's eight characters with the person if they have changed. */
export async function recordPillars(
  uid: string,
  person: PersonInput,
  settings: Settings,
): Promise<void> {
  const bazi = pillarsOf(person, settings);
  const stored = await storedPerson(uid, person);
  if (stored && stored.bazi !== bazi) await desk.db.updatePersonBazi(uid, bazi);
}

export async function recordPalaces(uid: string, chart: ChartData): Promise<void> {
  const palaces = palacesOf(chart);
  if (palaces && (await storedPerson(uid, chart.person))) {
    await desk.db.upsertPersonStat(uid, ...palaces);
  }
}

/**
 * Stores a changed person. Also replaces what was computed from the former birth, so that lists and
 * searches find the person before the chart is opened again.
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
  if (!hasBirthDate(record)) return;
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

/**
 * Recalculates what the lists show of all persons after the user has changed a rule. Persons
 * without a birth date are left as they are.
 */
export async function restateBirths(settings: Settings): Promise<void> {
  const [persons, stats] = await Promise.all([desk.db.listPersons(), desk.db.listPersonStats()]);
  const known = new Map(
    stats.map(({ uid, mingDizhi, ziweiDizhi }) => [uid, [mingDizhi, ziweiDizhi]]),
  );
  for (const [i, row] of persons.entries()) {
    if (i % AT_A_TIME === 0) await new Promise((resolve) => setTimeout(resolve));
    const { uid, bazi } = row;
    const person = birthOfRow(row);
    if (!uid || !person) continue;
    try {
      if (bazi && bazi !== pillarsOf(person, settings)) await recordPillars(uid, person, settings);
      const stored = known.get(uid);
      const chart = stored && buildChart(person, undefined, settings);
      if (chart && String(palacesOf(chart)) !== String(stored)) await recordPalaces(uid, chart);
    } catch (error) {
      reportError('档案未能按新的规则更新', error, { uid });
    }
  }
}
