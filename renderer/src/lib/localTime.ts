/** Two digits: 7 becomes 07. */
export const two = (value: number) => String(value).padStart(2, '0');

/**
 * Converts a stored UTC time to local time: YYYY-MM-DD HH:MM:SS. Other programs may have stored a
 * number, which is returned as text.
 */
export function localTime(stored: string | null): string {
  const text = String(stored ?? '');
  const date = new Date(`${text.replace(' ', 'T')}Z`);
  if (Number.isNaN(date.getTime())) return text;
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-');
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':');
  return `${day} ${time}`;
}
