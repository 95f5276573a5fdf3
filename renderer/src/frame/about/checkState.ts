import type { UpdateEvent } from '@vondrel/bridge';
import { humanizeError } from './humanizeError';

/** The state of the check for updates in the about dialog. */
export type CheckState =
  | { kind: 'idle' | 'checking' }
  | { kind: 'latest'; currentVersion: string }
  | { kind: 'available'; version: string; notes: string }
  /** `isOutage`: the network or the server failed, so trying again may help. */
  | { kind: 'error'; message: string; isOutage: boolean };

export const IDLE: CheckState = { kind: 'idle' };
export const manualCheckStarted = (): CheckState => ({ kind: 'checking' });

export const latestText = (currentVersion: string): string =>
  currentVersion ? `已是最新版本 v${currentVersion}` : '已是最新版本';

export function checkFailed(reason: string): CheckState {
  const message = humanizeError(reason);
  return { kind: 'error', message, isOutage: message !== reason.trim() };
}

/** Returns undefined if the event changes nothing. */
export function reduceUpdateEvent(state: CheckState, event: UpdateEvent): CheckState | undefined {
  if (event.type === 'progress' || event.type === 'downloaded') return undefined;
  if (event.type === 'available')
    return { kind: 'available', version: event.version, notes: event.releaseNotes ?? '' };
  if (event.type === 'checking') return event.manual ? manualCheckStarted() : undefined;
  // A late answer to the user's check may come without `manual`, so it counts while a check runs.
  if (!event.manual && state.kind !== 'checking') return undefined;
  return event.type === 'error'
    ? checkFailed(event.message)
    : { kind: 'latest', currentVersion: event.currentVersion };
}
