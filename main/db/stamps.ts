import { msToTimeStr, noteTimeMs } from '../sync/noteTime';

/** The present moment as the store writes it: UTC, YYYY-MM-DD HH:MM:SS. */
export function timeStamp(): string {
  return msToTimeStr(Date.now());
}

/** A stored time by the user's clock, in the same form; a text that is no time stays as it is. */
export function localStamp(stored: string | null): string | null {
  const ms = noteTimeMs(stored, NaN);
  return Number.isNaN(ms) ? stored : new Date(ms).toLocaleString('sv-SE');
}

/** `prefix_`, the time in base 36, `_` and six random base-36 characters. */
export function genUid(prefix: string): string {
  const random = Array.from({ length: 6 }, () => Math.floor(Math.random() * 36).toString(36));
  return `${prefix}_${Date.now().toString(36)}_${random.join('')}`;
}
