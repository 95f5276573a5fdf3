import { useEffect } from 'react';
import type { ChartTab } from '../../app';

/** Records the opened chart for the list of recent ones. Failures are ignored. */
export function useOpenedRecord({ id, uid, shushu, panType }: ChartTab): void {
  useEffect(() => {
    if (uid) desk.db.touchSnapshot(uid, shushu, panType).catch(() => {});
    // Runs once each time the tab is shown, not when something in it changes.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [id, uid]);
}
