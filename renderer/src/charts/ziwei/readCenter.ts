import {
  type ArrangeChartFactory,
  type InputInfo,
  LunarUtil,
  ObjectUtil,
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
    // Not `arrangeLunar`, which for a birth in a leap month may be a day of the month after it.
    lunarDateCn: context.solar.getLunar().toString(),
    bazi: pillarsOf(input, readSetting(settings, 'mingpan.zishi') === 'nextDay'),
  };
}

/**
 * 四柱 of the moment that the chart is arranged for, which follows the sun where the place is known.
 * 晚子时 may move the day and with it the hour; year and month change at their 节 and nowhere else.
 */
function pillarsOf({ localDateSolar, solar }: InputInfo, movesLateZi: boolean): ChartPillar[] {
  const moment = ObjectUtil.isNull(localDateSolar) ? present(solar) : localDateSolar;
  const eightChar = moment.getLunar().getEightChar(movesLateZi ? 1 : 2);
  return eightChar.getPillars().map((gz) => ({
    gz,
    wx: WX_MAP[LunarUtil.WU_XING_GAN.get(gz.charAt(0)) ?? ''] ?? '',
  }));
}
