import { hourGanZhiOf, LunarUtil, Solar } from '@vondrel/engine';
import type { ZiShi } from '@vondrel/qimen';
import {
  type BirthTimeResult,
  type BirthTimeState,
  CYCLE_YEARS,
  resolveBirthTime,
} from './birthTime';

const LATE_RULE: Readonly<Record<ZiShi, string>> = {
  nextDay: '晚子时视为次日，23 时起日柱和时柱都按次日算',
  currentDay: '晚子时视为当日，23 时起日柱不变，时柱按当日算',
};

/**
 * The moment of a question. For four pillars this is a moment whose board has the same pillars
 * under the rule for 晚子时, or an error if there is none.
 */
export function resolveAskTime(state: BirthTimeState, ziShi: ZiShi): BirthTimeResult {
  const { mode, pillars, starYear } = state;
  if (mode !== 'bazi' || pillars.some(({ gan, zhi }) => !gan || !zhi)) {
    return resolveBirthTime(state);
  }
  const wanted = pillars.map(({ gan, zhi }) => gan + zhi);
  const found = momentOf(wanted, starYear, ziShi);
  if (found) {
    const { year, month, day, hour, minute } = found;
    const value = { year, month, day, hour, minute, isLeap: false, bazi: wanted.join('') };
    return { ok: true, value: { ...value, dateType: 'solar' } };
  }
  const otherRule = ziShi === 'nextDay' ? 'currentDay' : 'nextDay';
  return {
    ok: false,
    error: momentOf(wanted, starYear, otherRule)
      ? `没有哪个时刻是这四柱：${LATE_RULE[ziShi]}`
      : '八字反推失败，请检查干支组合',
  };
}

/** The first moment from the year on, within one cycle, that has these pillars. */
function momentOf(wanted: readonly string[], starYear: number, ziShi: ZiShi): Solar | undefined {
  const [year, month, day = '', hour = ''] = wanted;
  const branch = LunarUtil.ZHI.indexOf(hour.charAt(1)) - 1;
  const first = new Solar(starYear, 1, 1);
  const firstDay = LunarUtil.getJiaZiIndex(first.getLunar().getDayInGanZhi());
  const dayIndex = LunarUtil.getJiaZiIndex(day);
  if (dayIndex < 0 || hourGanZhiOf(day.charAt(0), branch) !== hour) return undefined;

  let date = first.next((dayIndex - firstDay + 60) % 60);
  for (; date.year <= starYear + CYCLE_YEARS; date = date.next(60)) {
    const found = momentsOfHour(date, branch, ziShi).find((moment) => {
      const lunar = moment.getLunar();
      return lunar.getYearInGanZhiExact() === year && lunar.getMonthInGanZhiExact() === month;
    });
    if (found) return found;
  }
  return undefined;
}

/** The middle of the two hours first, then their ends: a 节 between them changes the month. */
function momentsOfHour(date: Solar, branch: number, ziShi: ZiShi): Solar[] {
  const at = ({ year, month, day }: Solar, hour: number, minute = 0) =>
    new Solar(year, month, day, hour, minute);
  if (branch > 0) {
    return [at(date, 2 * branch), at(date, 2 * branch - 1), at(date, 2 * branch, 59)];
  }
  const late = ziShi === 'nextDay' ? date.next(-1) : date;
  return [at(date, 0), at(date, 0, 59), at(late, 23), at(late, 23, 59)];
}
