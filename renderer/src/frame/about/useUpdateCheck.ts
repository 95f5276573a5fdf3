import { errMsg } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import {
  checkFailed,
  type CheckState,
  IDLE,
  manualCheckStarted,
  reduceUpdateEvent,
} from './checkState';

/** The user's own check for updates, and what is heard of others meanwhile. */
export function useUpdateCheck(): [CheckState, () => void] {
  const [check, setCheck] = useState(IDLE);
  useEffect(
    () => desk.updater.onEvent((event) => setCheck((now) => reduceUpdateEvent(now, event) ?? now)),
    [],
  );
  const start = () => {
    setCheck(manualCheckStarted());
    desk.updater.check().catch((failure: unknown) => {
      // The event that came before it says more.
      setCheck((now) => (now.kind === 'checking' ? checkFailed(errMsg(failure)) : now));
    });
  };
  return [check, start];
}
