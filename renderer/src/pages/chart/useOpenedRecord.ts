import type { PersonRow } from '@vondrel/bridge';
import { useEffect } from 'react';
import { type ChartTab, useApp } from '../../app';
import { palacesOf, pillarsOf } from '../../archive/birthRecord';
import { personRowToInput } from '../../birth/personInput';
import { sameBirth } from '../../birth/sameBirth';
import type { PersonInput } from '../../birth/types';
import { keptPlateSettings } from '../../charts/plateSettings';
import { buildChart } from '../../charts/ziwei/arrange';
import type { ChartData } from '../../charts/ziwei/types';
import type { Settings } from '../../settings/types';

/** Keeps the archive's lists in step with what is opened. Nothing here is worth a message. */
export function useOpenedRecord(tab: ChartTab, birth: ChartData | null): void {
  const { id, uid, shushu, panType, person } = tab;
  const settings = useApp((app) => keptPlateSettings(app.settings));
  useEffect(() => {
    if (uid) desk.db.touchSnapshot(uid, shushu, panType).catch(() => {});
    // One entry each time the tab is shown, whatever changes in it.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [id, uid]);

  useEffect(() => {
    if (uid) recordPillars(uid, person, settings).catch(() => {});
  }, [uid, person, settings]);

  useEffect(() => {
    if (uid && birth) recordPalaces(uid, birth).catch(() => {});
  }, [uid, birth]);
}

/** For a chart that was saved from its tab while another one was shown. */
export async function recordSavedTab(
  uid: string,
  { person, shushu }: ChartTab,
  settings: Settings,
): Promise<void> {
  await recordPillars(uid, person, settings);
  if (shushu === 'ziwei') await recordPalaces(uid, buildChart(person, undefined, settings));
}

/**
 * The stored person, if the chart is theirs. Another birth than the stored one is somebody else's:
 * the hour was stepped, or changed in the archive.
 */
async function storedPerson(uid: string, person: PersonInput): Promise<PersonRow | undefined> {
  const stored = await desk.db.getPerson(uid);
  // The chart of an unreadable date is nobody's.
  const isDated = /^\d+-\d+-\d+/.test(stored?.bornDate ?? '');
  return stored && isDated && sameBirth(personRowToInput(stored), person) ? stored : undefined;
}

/** The archive says the same eight characters as the chart, whatever it was told before. */
async function recordPillars(uid: string, person: PersonInput, settings: Settings): Promise<void> {
  const bazi = pillarsOf(person, settings);
  const stored = await storedPerson(uid, person);
  if (stored && stored.bazi !== bazi) await desk.db.updatePersonBazi(uid, bazi);
}

async function recordPalaces(uid: string, chart: ChartData): Promise<void> {
  const palaces = palacesOf(chart);
  if (palaces && (await storedPerson(uid, chart.person))) {
    await desk.db.upsertPersonStat(uid, ...palaces);
  }
}
