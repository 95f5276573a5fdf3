import { twoDigits } from '@vondrel/bridge';

/**
 * Converts a stored UTC time to local time: YYYY-MM-DD HH:MM:SS. Other programs may have stored a
 * number, which is returned as text.
 */
export function localTime(stored: string | null): string {
  const text = String(stored ?? '');
  const date = new Date(`${text.replace(' ', 'T')}Z`);
  if (Number.isNaN(date.getTime())) return text;
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('-');
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':');
  return `${day} ${time}`;
}
