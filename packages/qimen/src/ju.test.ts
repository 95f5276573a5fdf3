/*
 * Pins the bureau that each method gives for known moments, mostly through cast, which also
 * applies the day boundary and the solar shift. The long loop over COUNTED_TERMS calls calcJu
 * directly and follows 置闰 through its repeats. Further tables cover the hour pillar, the 超神 and 接气
 * counts with their notes, and the errors. Many rows share one moment and change one rule, so a
 * failure points to that rule.
 */
import { Solar } from '@vondrel/engine';
import { expect, test } from 'vitest';
import { cast } from './chart.fixture';
import { calcJu } from './ju';
import type { QimenInput } from './types';
import { COUNTED_TERMS } from './zhiRun.fixture';

type Rules = Partial<QimenInput>;

// At 10:00 on 8 February 2025 five methods give four different bureaus. 茅山 takes the whole part of
// days / 5: day 5 gives 1, which is 中元, and 18 February 2024, day 14, gives 2, which is 下元.
test.each<[askTime: string, rules: Rules, label: string]>([
  // Still 戊辰 under 符头 甲子, or already 己巳, a 符头 itself.
  ['2024-01-05 23:30', { ziShi: 'currentDay' }, '阳遁一局 上元'],
  ['2024-01-05 23:30', { ziShi: 'nextDay' }, '阳遁七局 中元'],
  ['2024-01-05 22:50', {}, '阳遁一局 上元'],
  ['2024-01-05 22:50', { trueSolarMinutes: 15 }, '阳遁七局 中元'],
  // 戊申 under 符头 甲辰, the fifth midnight after 立春 (3 February 22:10), in its first third.
  ['2025-02-08 10:00', {}, '阳遁二局 下元'],
  ['2025-02-08 10:00', { juMethod: 'HUANJU' }, '阳遁二局 下元'],
  ['2025-02-08 10:00', { juMethod: 'MAOSHAN' }, '阳遁五局 中元'],
  ['2025-02-08 10:00', { juMethod: 'JUNFEN' }, '阳遁八局 上元'],
  ['2025-02-08 10:00', { juMethod: 'ZHIRUN' }, '阳遁六局 下元'],
  // 茅山 counts midnights from 立春 on 4 February.
  ['2024-02-08 23:59', { juMethod: 'MAOSHAN' }, '阳遁八局 上元'],
  ['2024-02-09 00:00', { juMethod: 'MAOSHAN' }, '阳遁五局 中元'],
  ['2024-02-18 12:00', { juMethod: 'MAOSHAN' }, '阳遁二局 下元'],
  // 甲子 and the winter solstice fell together on 21 December 2025.
  ['2025-12-16 10:00', { juMethod: 'ZHIRUN' }, '阴遁一局 下元'],
  ['2025-12-26 10:00', { juMethod: 'ZHIRUN' }, '阳遁七局 中元'],
  ['2025-12-25 23:30', { juMethod: 'ZHIRUN' }, '阳遁七局 中元'],
  ['2025-12-25 23:30', { juMethod: 'ZHIRUN', ziShi: 'currentDay' }, '阳遁一局 上元'],
  ['2026-01-05 10:00', { juMethod: 'ZHIRUN' }, '阳遁二局 上元'],
  ['1988-07-01 10:00', { juMethod: 'ZHIRUN' }, '阴遁三局 中元'],
  ['1999-12-31 10:00', { juMethod: 'ZHIRUN' }, '阳遁七局 中元'],
  ['1999-12-31 23:30', { juMethod: 'ZHIRUN' }, '阳遁七局 中元'],
  ['2016-01-15 10:00', { juMethod: 'ZHIRUN' }, '阳遁三局 上元'],
  ['2032-09-01 10:00', { juMethod: 'ZHIRUN' }, '阴遁九局 上元'],
  ['2024-01-01 10:00', { manualJieQi: '谷雨' }, '阳遁五局 上元'],
  ['2024-01-01 10:00', { manualJu: { dun: 'yin', number: 3 } }, '阴遁三局 手动'],
])('%s under %o is %s', (askTime, rules, label) => {
  expect(cast(askTime, rules).ju.label).toBe(label);
});

test('置闰 repeats 芒种 or 大雪 where their 上元 is nine days early, and nowhere else', () => {
  const yuanAfter = (opens: string, days: number) => {
    const [year = 0, month = 0, day = 0] = opens.split('-').map(Number);
    // Noon keeps each step clear of the day boundary, whether the day turns at 23:00 or at
    // midnight.
    const askTime = new Solar(year, month, day, 12).next(days);
    const ju = calcJu({ askTime, juMethod: 'ZHIRUN' });
    return `${ju.label} ${ju.chaoJieDays}`;
  };
  const own = { 芒种: '阳遁六局 上元', 大雪: '阴遁四局 上元' };
  const next = { 芒种: '阴遁九局 上元', 大雪: '阳遁一局 上元' };
  const before = { 芒种: '阳遁八局 下元', 大雪: '阴遁二局 下元' };
  // Guards the loop below, which would pass without checking anything if the list were empty.
  expect(COUNTED_TERMS).toHaveLength(402);
  for (const { jieQi, opens, daysAhead, isLeap } of COUNTED_TERMS) {
    // Only the label matters here, hence toContain: the text also ends in the day count.
    expect(yuanAfter(opens, -1), opens).toContain(before[jieQi]);
    expect(yuanAfter(opens, 0), opens).toBe(`${own[jieQi]} ${daysAhead}`);
    // Three yuan of five days make a round of 15 days, and the second round counts from its own
    // start: 10 days ahead becomes −5.
    if (isLeap) expect(yuanAfter(opens, 15), opens).toBe(`${own[jieQi]} ${daysAhead - 15}`);
    // The next term opens one round later, or two if this one was repeated.
    expect(yuanAfter(opens, isLeap ? 30 : 15), opens).toContain(next[jieQi]);
  }
});

test('均分 takes the yuan of the 符头 at the very second of a term', () => {
  const term = new Solar(2024, 6, 21).getLunar().getJieqi().get('夏至');
  // The second comes from the engine, so the moment meets the term exactly and yuanByThirds gives
  // no answer.
  const at = `2024-06-21 04:50:${String(term?.second).padStart(2, '0')}`;
  // 丙辰 under 甲寅, but the first third of 夏至 from the next minute on.
  expect(cast(at, { juMethod: 'JUNFEN' }).ju.label).toBe('阴遁三局 中元');
  // A minute at most has passed, so three times that over the whole span rounds down to 0, the
  // first third.
  expect(cast('2024-06-21 04:51', { juMethod: 'JUNFEN' }).ju.label).toBe('阴遁九局 上元');
});

// The same moment under 拆补 rules also gives 阳遁七局 中元, while the unknown name reaches the bureau,
// the applied rules and the trace unchanged.
test('an unknown method counts as 拆补 and keeps its name', () => {
  const { ju, applied, trace } = cast('2024-01-05 23:30', { juMethod: 'NEW' });
  expect([ju.label, ju.method, applied.juMethod, trace.method]).toEqual([
    '阳遁七局 中元',
    'NEW',
    'NEW',
    'NEW',
  ]);
});

// At 23:30 the setting decides which day it is, and the hour stem must go with it: a 癸 day has 壬子,
// a 甲 day 甲子.
test.each<[askTime: string, rules: Rules, day: string, hour: string]>([
  ['2024-02-29 23:30', { ziShi: 'nextDay' }, '甲子', '甲子'],
  ['2024-02-29 23:30', { ziShi: 'currentDay' }, '癸亥', '壬子'],
  ['2024-03-01 00:30', { ziShi: 'currentDay' }, '甲子', '甲子'],
])('the hour stem follows the day stem: %s under %o', (askTime, rules, day, hour) => {
  const { timeInfo } = cast(askTime, rules);
  expect([timeInfo.dayGanZhi, timeInfo.hourGanZhi]).toEqual([day, hour]);
});

// Days above 0 are 超神, below 0 接气, and 0 is 正授. On 16 December 2024 换局 reports 10, but 置闰 is in
// its second round and reports 10 − 15 = −5.
test.each<
  [askTime: string, rules: Rules, chaoJie: string | null, days: number | null, note: RegExp]
>([
  ['2024-01-01 10:00', {}, null, null, /^$/],
  [
    '2026-06-19 10:00',
    { juMethod: 'ZHIRUN' },
    '超神',
    2,
    /本盘落在「夏至上元」；当值节气为「芒种」，局数与阴阳遁随元，不随节气。$/,
  ],
  ['2025-12-26 10:00', { juMethod: 'ZHIRUN' }, '正授', 0, /本盘落在「冬至中元」。$/],
  [
    '2024-12-16 10:00',
    { juMethod: 'ZHIRUN' },
    '接气',
    -5,
    /「大雪中元」（闰：大雪上元比节气早 10 天，.*第二遍）。$/,
  ],
  ['2024-12-16 10:00', { juMethod: 'HUANJU' }, '超神', 10, /^换局：.*日差 10 天 ≥ 9 天，节气 大雪/],
  ['2024-02-04 20:00', { juMethod: 'HUANJU' }, '接气', -4, /^$/],
  [
    '2024-01-01 10:00',
    { juMethod: 'FUTOU' },
    '超神',
    10,
    /^不置闰：锚为「芒种\/大雪之后」（当前节气 冬至）$/,
  ],
  ['2024-12-16 10:00', { juMethod: 'FUTOU', runDays: 99 }, '超神', 10, /^$/],
])('%s under %o: %s %s', (askTime, rules, chaoJie, days, note) => {
  const { ju } = cast(askTime, rules);
  expect([ju.chaoJie, ju.chaoJieDays]).toEqual([chaoJie, days]);
  // A method without a remark leaves note out, so the empty pattern demands that there is none.
  expect(ju.note ?? '').toMatch(note);
});

test.each<[rules: Rules, message: string]>([
  [{ juMethod: 'FUTOU' }, '超神 10 天，已到置闰的 9 天（芒种/大雪）'],
  [{ juMethod: 'FUTOU', runAnchor: 'ANY_JIEQI', runDays: 10 }, '已到置闰的 10 天（任意节气）'],
  [{ manualJieQi: '春节' }, '「春节」不是二十四节气之一'],
  [{ manualJu: { dun: 'up' as 'yang', number: 1 } }, '手动定局须为阳遁或阴遁'],
  [{ manualJu: { dun: 'yang', number: 10 } }, '局数须为 1 至 9'],
])('gives a readable error for %o', (rules, message) => {
  // This moment is 10 days ahead in 大雪, so a limit of 10 already throws: the limit itself is
  // included. The manual rows fail before any method runs.
  expect(() => cast('2024-12-16 10:00', rules)).toThrow(message);
});
