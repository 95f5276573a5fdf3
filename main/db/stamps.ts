import { msToTimeStr, noteTimeMs } from './noteTime';

/** The current time as it is stored: UTC, YYYY-MM-DD HH:MM:SS. */
export function timeStamp(): string {
  return msToTimeStr(Date.now());
}

/** Converts a stored time to local time, in the same format; returns any other text unchanged. */
export function localStamp(stored: string | null): string | null {
  const ms = noteTimeMs(stored, NaN);
  return Number.isNaN(ms) ? stored : new Date(ms).toLocaleString('sv-SE');
}

/** `prefix_`, the time in base 36, `_` and six random base-36 characters. */
export function genUid(prefix: string): string {
  const random = Array.from({ length: 6 }, () => Math.floor(Math.random() * 36).toString(36));
  return `${prefix}_${Date.now().toString(36)}_${random.join('')}`;
}
