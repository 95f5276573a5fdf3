import { errMsg } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import {
  checkFailed,
  type CheckState,
  IDLE,
  manualCheckStarted,
  reduceUpdateEvent,
} from './checkState';

/** The check for updates in the about dialog. It also follows events of other checks. */
export function useUpdateCheck(): [CheckState, () => void] {
  const [check, setCheck] = useState(IDLE);
  useEffect(
    () => desk.updater.onEvent((event) => setCheck((now) => reduceUpdateEvent(now, event) ?? now)),
    [],
  );
  const start = () => {
    setCheck(manualCheckStarted());
    desk.updater.check().catch((failure: unknown) => {
      // An error event may have come first. It has more detail, so it stays.
      setCheck((now) => (now.kind === 'checking' ? checkFailed(errMsg(failure)) : now));
    });
  };
  return [check, start];
}
