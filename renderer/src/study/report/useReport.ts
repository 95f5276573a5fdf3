import { useEffect, useEffectEvent } from 'react';
import { createReport, type Report, type ReportOptions, type Restore } from './report';

/**
 * The reports of this window. They stay when the user goes to another page: a report goes on, and takes
 * further questions afterwards.
 */
const REPORTS = new Map<string, Report<unknown>>();

/** Grows with each question; 0 if none was asked for this report. */
export const askedOf = (key: string): number => REPORTS.get(key)?.get().asked ?? 0;

interface Shown<About> extends ReportOptions {
  /** Identifies the report in this window. */
  key: string;
  /** Names the panel or sheet that shows it, which finds it again after a reload. */
  place: string;
  /** Reads the persons of a report. */
  restore: Restore<About>;
  /** Called if the report is being written when it is shown. */
  onRunning?: () => void;
}

/** The report with this key, which may have been begun before the user went away. */
export function useReport<About>(shown: Shown<About>): Report<About> {
  const { key, place, restore, onRunning, ...options } = shown;
  const known = REPORTS.get(key) as Report<About> | undefined;
  const report = known ?? createReport<About>(options);
  if (!known) REPORTS.set(key, report as Report<unknown>);
  const look = useEffectEvent(async () => {
    if (await report.showAt(place, restore)) onRunning?.();
  });
  useEffect(() => void look(), [report, place]);
  return report;
}
