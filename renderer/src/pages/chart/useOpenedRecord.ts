import { useEffect } from 'react';
import type { ChartTab } from '../../app';

/** Notes in the archive what is opened. A failure is not worth a message. */
export function useOpenedRecord({ id, uid, shushu, panType }: ChartTab): void {
  useEffect(() => {
    if (uid) desk.db.touchSnapshot(uid, shushu, panType).catch(() => {});
    // One entry each time the tab is shown, whatever changes in it.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [id, uid]);
}
