import { twoDigits } from '@vondrel/bridge';

/** Thousands separated, at most three decimals. */
export function formatNum(value = 0): string {
  return value.toLocaleString('en-US', { maximumFractionDigits: 3 });
}

/** Date, hours and minutes of a service time. */
export function formatDateTime(text = ''): string {
  return text.replace('T', ' ').slice(0, 16);
}

/** Month, day and time in the user's time zone; empty for an invalid time. */
export function formatShortTime(text = ''): string {
  const at = new Date(text);
  if (!text || Number.isNaN(at.getTime())) return '';
  return `${twoDigits(at.getMonth() + 1)}-${twoDigits(at.getDate())} ${twoDigits(at.getHours())}:${twoDigits(at.getMinutes())}`;
}

export function maskAccount(account = ''): string {
  const [name = '', domain] = account.split('@');
  if (domain !== undefined) return name.length <= 2 ? account : `${name.slice(0, 2)}***@${domain}`;
  return account.length < 7 ? account : `${account.slice(0, 3)}****${account.slice(-4)}`;
}

export function maskName(name = ''): string {
  const letters = Array.from(name);
  if (letters.length <= 1) return name;
  return `${letters[0]}*${letters.length > 2 ? letters.at(-1) : ''}`;
}
