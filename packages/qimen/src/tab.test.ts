/*
 * Tests the helpers around a qimen tab: reading and printing its moment, its title, tooltip and
 * id, the repair of stored tabs and the choice of the active one. Stored data is treated as
 * unknown, so many cases feed in values of the wrong type or form.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import {
  formatAskTime,
  newQimenTabId,
  parseAskTime,
  qimenTabName,
  qimenTabTooltip,
  resolveActiveQimenTabId,
  sanitizeQimenTabs,
} from './tab';

// The summer time case below needs a zone in which that hour was skipped; elsewhere it would prove
// nothing.
beforeAll(() => void vi.stubEnv('TZ', 'Asia/Shanghai'));
afterAll(() => vi.unstubAllEnvs());

test.each([
  ['2024-01-05 23:30', '2024-01-05 23:30'],
  [' 2024-01-05T23:30 ', '2024-01-05 23:30'],
  ['2024-01-05 23:30:59', '2024-01-05 23:30'],
  // Summer time skipped this hour in China.
  ['1986-05-04 02:30', '1986-05-04 02:30'],
  ['2024-02-30 10:00', undefined],
  ['2024-01-05 24:00', undefined],
  ['2024-01-05 10:60', undefined],
  ['2024-01-05 10:00:60', undefined],
  ['2024-1-5 10:00', undefined],
  ['2024-01-05 10:00:00.5', undefined],
  [20240105, undefined],
])('%j is the moment %s', (text, expected) => {
  const moment = parseAskTime(text);
  // An unreadable text stays undefined through the `&&`. A readable one is printed to the minute,
  // which is why 23:30:59 gives 23:30.
  expect(moment && formatAskTime(moment)).toBe(expected);
});

test.each([
  ['今天能否成交', '阳遁一局 上元', '奇门 · 今天能否… · 阳遁一局'],
  ['问张三𠮷祥否', '阳遁一局 上元', '奇门 · 问张三𠮷… · 阳遁一局'],
  [' 今天能否 ', '阳遁一局 上元', '奇门 · 今天能否 · 阳遁一局'],
  ['', '', '奇门 · 未知局 · 01-05 23:30'],
])('a tab with the question %j has the title %3$s', (question, juLabel, name) => {
  // The limit of four counts whole characters. 𠮷 takes two UTF-16 units, so cutting by string
  // index would split it. Exactly four characters get no ellipsis, and without a question the
  // title ends in the time.
  expect(qimenTabName({ question, juLabel, askTime: '2024-01-05 23:30' })).toBe(name);
});

test('the tooltip shows the whole question', () => {
  const tab = { question: '今天能否成交', askTime: '2024-01-05 23:30' };
  expect(qimenTabTooltip(tab)).toBe('所问之事：今天能否成交\u3000起局：2024-01-05 23:30');
  expect(qimenTabTooltip({ ...tab, question: '' })).toMatch(/^（未填所问之事）\u3000/);
});

test('new ids', () => {
  expect(newQimenTabId()).toMatch(/^q-[0-9a-z]{8,}-[0-9a-z]{5}$/);
});

test('valid stored tabs load even beside invalid ones', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // A valid tab with repairable faults: an impossible `baseAskTime` is replaced by `askTime`, the
  // null question becomes empty text, and the two old `feiPan` fields go.
  const stored = {
    id: 'q-1',
    name: '旧页签',
    askTime: '2024-01-05 23:30',
    baseAskTime: '2024-02-30 10:00',
    question: null,
    plateKind: 'feipan',
    gender: 'female',
    config: { dish: 'FEIPAN', feiPan: { centerGong: 5, hideCenterMen: true, menForward: true } },
  };
  const { config, ...noConfig } = stored;
  // These fail for different reasons: two are no objects, one lacks its configuration, one has an
  // empty id and one an unreadable moment.
  const wrong = [null, 'q', noConfig, { ...stored, id: '' }, { ...stored, askTime: 'now' }];
  expect(sanitizeQimenTabs([...wrong, stored])).toEqual([
    {
      ...stored,
      baseAskTime: '2024-01-05 23:30',
      question: '',
      category: '',
      plateKind: 'zhuanpan',
      config: { dish: 'FEIPAN', ziShi: 'nextDay', feiPan: { menForward: true } },
    },
  ]);
  // The old fields are removed from a copy, so the caller's object keeps them.
  expect(config.feiPan.centerGong).toBe(5);
  expect(warn).toHaveBeenCalledTimes(wrong.length);
  expect(sanitizeQimenTabs({ 0: stored })).toEqual([]);
});

test('the saved tab is shown, else the first', () => {
  const tabs = sanitizeQimenTabs(
    ['a', 'b'].map((id) => ({ id, name: id, askTime: '2024-01-05 23:30', config: {} })),
  );
  // Only "b" matches a tab. The unknown and the missing id both fall back to "a", and an empty
  // list gives the empty text.
  const shown = ['b', 'gone', undefined].map((id) => resolveActiveQimenTabId(tabs, id));
  expect([...shown, resolveActiveQimenTabId([], 'a')]).toEqual(['b', 'a', 'a', '']);
});
