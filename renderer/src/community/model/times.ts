import { twoDigits } from '@vondrel/bridge';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** Times with a space instead of the "T" are local times. */
function momentOf(text: string): number {
  return Date.parse(text.includes('T') ? text : text.replaceAll('-', '/'));
}

/** How long ago it was; empty for an invalid time. */
export function formatRelativeTime(ts = ''): string {
  const moment = momentOf(ts);
  if (Number.isNaN(moment)) return '';
  const age = Date.now() - moment;
  if (age < MINUTE) return '刚刚';
  if (age < HOUR) return `${Math.floor(age / MINUTE)}分钟前`;
  if (age < DAY) return `${Math.floor(age / HOUR)}小时前`;
  if (age < 30 * DAY) return `${Math.floor(age / DAY)}天前`;
  const at = new Date(moment);
  return `${at.getMonth() + 1}-${at.getDate()}`;
}

/** The time left as HH:MM:SS; the hours can exceed 24. */
export function formatCountdown(expireTime = ''): string {
  const left = momentOf(expireTime) - Date.now();
  if (Number.isNaN(left)) return '';
  if (left <= 0) return '已过期';
  const parts = [left / HOUR, (left % HOUR) / MINUTE, (left % MINUTE) / 1000];
  return parts.map((part) => twoDigits(Math.floor(part))).join(':');
}
