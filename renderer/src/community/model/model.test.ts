/*
 * Checks the functions that turn times, status codes and raw texts into what the user reads. The
 * clock is frozen for each test, so times built from an offset and the functions that read the
 * current time agree on what "now" is. Many cases sit right at a limit or use invalid input.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  canReportUser,
  canWithdrawTopic,
  consultStatusClass,
  consultStatusText,
  myResponseStatusInfo,
} from './status';
import { parseImages, truncate } from './texts';
import { formatCountdown, formatRelativeTime } from './times';

/**
 * Months count from 0, so this is 8 October 2026, 09:30 local time.
 */
const NOW = new Date(2026, 9, 8, 9, 30);
beforeEach(() => void vi.useFakeTimers({ now: NOW }));
// Puts the real clock back, so the frozen one doesn't outlive the test.
afterEach(() => void vi.useRealTimers());

const SECOND = 1000;
const DAY = 86_400 * SECOND;

/** A local time in the format of the service. */
const at = (offset: number) => {
  // The getters used below read local time, matching how texts without a "T" are parsed.
  const day = new Date(NOW.getTime() + offset);
  const two = (value: number) => String(value).padStart(2, '0');
  return `${day.getFullYear()}-${two(day.getMonth() + 1)}-${two(day.getDate())} ${two(day.getHours())}:${two(day.getMinutes())}:${two(day.getSeconds())}`;
};

// A minute starts at exactly 60 seconds, and a future time counts as just now. One hour short of
// 30 days is still 29 days, and from 30 days on a date is shown: 35 days before 8 October is 3
// September.
test.each([
  [-59 * SECOND, '刚刚'],
  [-60 * SECOND, '1分钟前'],
  [DAY, '刚刚'],
  [-30 * DAY + 3600 * SECOND, '29天前'],
  [-35 * DAY, '9-3'],
])('says how far a time %i ms from now is away', (offset, text) => {
  expect(formatRelativeTime(at(offset))).toBe(text);
});

test.each([
  [90 * SECOND, '00:01:30'],
  [3 * DAY, '72:00:00'],
  [0, '已过期'],
])('counts down to a time %i ms ahead', (offset, text) => {
  expect(formatCountdown(at(offset))).toBe(text);
  // The ISO text has a "T" and is in UTC, so it takes the other way through the parser and must
  // give the same result.
  expect(formatCountdown(new Date(NOW.getTime() + offset).toISOString())).toBe(text);
});

test('handles invalid times, invalid lists and long texts', () => {
  expect([formatRelativeTime('昨天'), formatCountdown('')]).toEqual(['', '']);
  expect(parseImages('["a","",null,"b"]')).toEqual(['a', 'b']);
  // In turn: valid JSON that isn't a list, text that isn't JSON, and no argument.
  expect([parseImages('{}'), parseImages('a'), parseImages()]).toEqual([[], [], []]);
  const fifty = '字'.repeat(50);
  // A text of exactly the limit stays whole. One character more is cut to 50 and gets the
  // ellipsis.
  expect(truncate(fifty, 50)).toBe(fifty);
  expect(truncate(`${fifty}字`, 50)).toBe(`${fifty}…`);
});

test('tells the status of topics, and who may withdraw or report', () => {
  // A description from the service wins over the built-in text, and the unknown code 9 gives an
  // empty one.
  expect([consultStatusText(2), consultStatusText(2, '自定义'), consultStatusText(9)]).toEqual([
    '等待回应',
    '自定义',
    '',
  ]);
  expect([consultStatusClass(3), consultStatusClass(7), consultStatusClass(4)]).toEqual([
    '',
    '',
    'done',
  ]);
  const withdrawable = [1, 2, 3, 4, 5, 6, 7, 8].filter((status) => canWithdrawTopic(status, true));
  expect(withdrawable).toEqual([1, 2, 3]);
  expect(canWithdrawTopic(2, false)).toBe(false);
  // Without a login nobody can be reported, and neither can the user's own account.
  expect([canReportUser('', '2'), canReportUser('1', '1'), canReportUser('1', '2')]).toEqual([
    false,
    false,
    true,
  ]);
});

// The first two rows share the expired status: a completed response shows its recognition, an
// uncompleted one the topic's status.
test.each<[Parameters<typeof myResponseStatusInfo>[0], string, string]>([
  [{ consultStatus: 5, isCompleted: 1, recognition: 'PARTIAL' }, '部分认可', 'partial'],
  [{ consultStatus: 5 }, '已过期', 'cancelled'],
  [{ consultStatus: 3, consultMode: 'FREE_DISCUSSION' }, '打赏收益', 'pending'],
  [{ consultStatus: 3, consultMode: 'PAID_CONSULT' }, '待确认', 'pending'],
  [{ isCompleted: 1 }, '已完成', 'approved'],
])('tells the status of an own response %o', (row, label, cls) => {
  expect(myResponseStatusInfo(row)).toEqual({ label, cls });
});
