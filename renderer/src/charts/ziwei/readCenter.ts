import {
  type ArrangeCharContext,
  type ArrangeChartFactory,
  CharConfig,
  DateTypeEnum,
  type EightChar,
  type InputInfo,
  present,
} from '@vondrel/engine';
import type { PersonInput } from '../../birth/types';
import type { ChartCenterInfo, ChartPillar, WuXing } from './types';
import { readSetting } from '../../settings/table';
import type { Settings } from '../../settings/types';

const WX_MAP: Readonly<Record<string, WuXing>> = {
  金: 'jin',
  木: 'mu',
  水: 'shui',
  火: 'huo',
  土: 'tu',
};

/** The texts in the middle of the board. */
export function readCenter(
  factory: ArrangeChartFactory,
  person: PersonInput,
  settings: Settings,
): ChartCenterInfo {
  const context = present(factory.getArrangeCharContext());
  const input = present(factory.getOriInputInfo());
  return {
    name: person.name || '未命名',
    typeDesc: context.arrangeCharParam.type + (person.gender === 'male' ? '男' : '女'),
    wuxingju: present(context.wuXingju).desc(),
    sevenStarFixed: context.sevenStarFixed.name,
    ziDou: context.ziDou,
    mingzhu: context.mingMaster.name,
    shenzhu: context.shenMaster.name,
    localTimeDate: input.getLocalDateStr(),
    clockTime: input.getSolarDateStr(),
    lunarDateCn: computeCenterLunarCn(input, settings),
    bazi: pillarsOf(eightCharOf(context)),
  };
}

/** The lunar date as shown: from 23:00 on it is the next day's, unless the user keeps the day. */
function computeCenterLunarCn(input: InputInfo, settings: Settings): string {
  const solar = present(input.solar);
  if (input.hour >= 23 && readSetting(settings, 'mingpan.zishi') === 'nextDay') {
    // Counted from the clock: by true solar time midnight may have passed already.
    const nextDay = solar.next(1);
    nextDay.setHour(0);
    return nextDay.getLunar().toString();
  }
  const isLunar = input.dateType === DateTypeEnum.LUNAR;
  return (isLunar ? present(input.lunar) : solar.getLunar()).toString();
}

/**
 * The eight characters of the birth. A birth in a leap month may be arranged as one in the month
 * after it, whose day has other pillars: those are not the person's.
 */
function eightCharOf({ solar, arrangeLunar, arrangeCharParam }: ArrangeCharContext): EightChar {
  const arranged = arrangeLunar.getSolar();
  const isBirthDay =
    arranged.getMonth() === solar.getMonth() && arranged.getDay() === solar.getDay();
  if (isBirthDay) return arrangeCharParam.eightChar;
  return solar.getLunar().getEightChar(CharConfig.getInstance().eightCharConfig.sect);
}

function pillarsOf(eightChar: EightChar): ChartPillar[] {
  return [
    [eightChar.getYear(), eightChar.getYearWuXing()],
    [eightChar.getMonth(), eightChar.getMonthWuXing()],
    [eightChar.getDay(), eightChar.getDayWuXing()],
    [eightChar.getTime(), eightChar.getTimeWuXing()],
  ].map(([gz = '', elements = '']) => ({ gz, wx: WX_MAP[elements.charAt(0)] ?? '' }));
}
