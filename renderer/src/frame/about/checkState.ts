import type { UpdateEvent } from '@vondrel/bridge';
import { humanizeError } from './humanizeError';

/** What came of the check that the about dialog offers. */
export type CheckState =
  | { kind: 'idle' | 'checking' }
  | { kind: 'latest'; currentVersion: string }
  | { kind: 'available'; version: string; notes: string }
  /** `isOutage`: the network or the server, so that trying again may help. */
  | { kind: 'error'; message: string; isOutage: boolean };

export const IDLE: CheckState = { kind: 'idle' };
export const manualCheckStarted = (): CheckState => ({ kind: 'checking' });

export const latestText = (currentVersion: string): string =>
  currentVersion ? `已是最新版本 v${currentVersion}` : '已是最新版本';

export function checkFailed(reason: string): CheckState {
  const message = humanizeError(reason);
  return { kind: 'error', message, isOutage: message !== reason.trim() };
}

/** Nothing when the event changes nothing. */
export function reduceUpdateEvent(state: CheckState, event: UpdateEvent): CheckState | undefined {
  if (event.type === 'progress' || event.type === 'downloaded') return undefined;
  if (event.type === 'available')
    return { kind: 'available', version: event.version, notes: event.releaseNotes ?? '' };
  if (event.type === 'checking') return event.manual ? manualCheckStarted() : undefined;
  // Whatever ends the user's check counts, also when it took longer than anybody waits.
  if (!event.manual && state.kind !== 'checking') return undefined;
  return event.type === 'error'
    ? checkFailed(event.message)
    : { kind: 'latest', currentVersion: event.currentVersion };
}
