import { useEffect } from 'react';
import { type ChartTab, useApp } from '../../app';
import { recordPalaces, recordPillars } from '../../archive/birthRecord';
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
