/*
 * Checks that four pillars lead to a moment that really has them, under both rules for 晚子时. A
 * table fixes single moments and messages, and a walk through a year tests the way there and back.
 * The walk compares pillars and not moments, since a whole double hour usually shares the same
 * four.
 */
import { buildLiuYaoChart } from '@vondrel/liuyao';
import { normalizeQimenTime } from '@vondrel/qimen';
import { Solar } from '@vondrel/engine';
import { expect, test } from 'vitest';
import { resolveAskTime } from './askTime';
import { type BirthTimeState, defaultBirthTime, formatBornDate, type Pillars } from './birthTime';
import { toSolar } from './toSolar';

/**
 * A lone character such as 戊 gets an empty branch, which counts as an incomplete pillar.
 */
const entered = (text: string, starYear = 1984): BirthTimeState => ({
  ...defaultBirthTime(),
  mode: 'bazi',
  pillars: text.split(' ').map(([gan = '', zhi = '']) => ({ gan, zhi })) as unknown as Pillars,
  starYear,
});

const NO_MOMENT = '八字反推失败，请检查干支组合';

// 立春 of 2024 fell on 4 February at 16:27, a 戊戌 day.
test.each([
  ['甲辰 丙寅 戊戌 壬子', 'currentDay', '2024-02-04 23:00'],
  [
    '甲辰 丙寅 戊戌 壬子',
    'nextDay',
    '没有哪个时刻是这四柱：晚子时视为次日，23 时起日柱和时柱都按次日算',
  ],
  ['甲辰 丙寅 己亥 甲子', 'nextDay', '2024-02-05 00:00'],
  ['甲辰 丙寅 戊戌 庚申', 'nextDay', '2024-02-04 16:59'],
  ['癸卯 乙丑 戊戌 庚申', 'nextDay', '2024-02-04 16:00'],
  // The 子 hour of the next day does not go with this day.
  ['甲辰 丙寅 戊戌 甲子', 'currentDay', NO_MOMENT],
  ['甲辰 丙寅 戊戌 甲子', 'nextDay', NO_MOMENT],
  ['甲子 甲子 甲子 甲子', 'nextDay', NO_MOMENT],
  // A moment in the future.
  ['癸丑 甲寅 辛亥 己亥', 'nextDay', '2033-03-01 22:00'],
  ['甲辰 丙寅 戊 壬子', 'nextDay', '请完整选择四柱的天干地支'],
] as const)('%s, 晚子时 %s: %s', (text, ziShi, expected) => {
  // The minute matters: 立春 at 16:27 splits the 申 hour, so 16:00 still has 癸卯 乙丑, and 甲辰 丙寅 is
  // first found at 16:59.
  const result = resolveAskTime(entered(text), ziShi);
  expect(result.ok ? formatBornDate(result.value) : result.error).toBe(expected);
});

test.each(['nextDay', 'currentDay'] as const)('finds a moment with the pillars, %s', (ziShi) => {
  const pillarsOf = (moment: Solar) => {
    const time = normalizeQimenTime(moment, 0, ziShi);
    return [time.yearGanZhi, time.monthGanZhi, time.dayGanZhi, time.hourGanZhi].join(' ');
  };
  // Every 37 hours, so that each hour meets each side of a 节.
  for (let hours = 0; hours < 8800; hours += 37) {
    // Each step moves the hour of the day on by 13, which has no factor in common with 24, so all
    // 24 hours get their turn.
    const asked = new Date(2024, 0, 1, hours, 40);
    const text = pillarsOf(Solar.fromDate(asked));
    const result = resolveAskTime(entered(text), ziShi);
    const askTime = result.ok ? toSolar(result.value) : undefined;
    expect(askTime && pillarsOf(askTime), `${text} of ${asked.toString()}`).toBe(text);
    if (!askTime || ziShi === 'currentDay') continue;
    const { timeInfo } = buildLiuYaoChart({ askTime, method: 'TIME' });
    // Two pillars of two characters, each with a blank, make 6, so the slice leaves day and hour.
    expect(`${timeInfo.dayGanZhi} ${timeInfo.hourGanZhi}`).toBe(text.slice(6));
  }
});
