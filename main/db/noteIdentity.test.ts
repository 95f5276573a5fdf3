import { createHash } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { buildChartKey } from './chartKey';
import { msToTimeStr, noteTimeMs } from './noteTime';

const key = (text: string) => createHash('sha1').update(text).digest('hex');

test.each([
  [
    { name: 'Li\u3000 Ming\t', gender: 1, bornDate: '1990-1-5 08:30', dateType: 'EN' },
    'liming|1|19900105|SOLAR',
  ],
  [
    { name: '李 明', gender: ' Female ', bornDate: '1990年01月05日', dateType: 'cn' },
    '李明|0|19900105|LUNAR',
  ],
  [{ name: '', gender: 2, bornDate: '19900105083000', dateType: 1 }, '|0|19900105|LUNAR'],
  [{ name: '甲', gender: 'man', bornDate: '1990-1', dateType: 'other' }, '甲|||SOLAR'],
  [{ name: null, gender: 'M', dateType: 0 }, '|1||SOLAR'],
  [{}, '|||SOLAR'],
])('the chart key of %o', (person, text) => {
  expect(buildChartKey(person)).toBe(key(text));
});

test('note times are read as UTC, and any other text gives the fallback', () => {
  const cases: [string | null, number][] = [
    [' 2023-11-14 22:13:20 ', 1_700_000_000_000],
    ['2023-11-15T06:13:20+08:00', 1_700_000_000_000],
    ['2023-11-14T22:13:20.500Z', 1_700_000_000_500],
    ['2023-13-45 22:13:20', 7],
    ['yesterday 1', 7],
    ['', 7],
    [null, 7],
  ];
  for (const [text, ms] of cases) expect(noteTimeMs(text, 7)).toBe(ms);
});

test('milliseconds become a time text, and invalid ones give the current time', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1_700_000_000_000 });
  for (const ms of [1_700_000_000_999, 0, Number.NaN, null, 1e17, -1e15]) {
    expect(msToTimeStr(ms)).toBe('2023-11-14 22:13:20');
  }
  expect(noteTimeMs(undefined)).toBe(1_700_000_000_000);
  vi.useRealTimers();
});
