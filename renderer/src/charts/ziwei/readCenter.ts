import {
  type ArrangeChartFactory,
  type EightChar,
  LunarUtil,
  ObjectUtil,
  present,
} from '@vondrel/engine';
import { eightCharOf } from '../../birth/eightChar';
import { genderText } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import type { ChartCenterInfo, ChartPillar, WuXing } from './types';
import { readSetting } from '../../settings/table';
import type { PlateSettings } from '../../settings/types';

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
  settings: PlateSettings,
): ChartCenterInfo {
  const context = present(factory.getArrangeCharContext());
  const input = present(factory.getOriInputInfo());
  const movesLateZi = readSetting(settings, 'mingpan.zishi') === 'nextDay';
  // True solar time, if the place is known.
  const moment = ObjectUtil.isNull(input.localDateSolar)
    ? present(input.solar)
    : input.localDateSolar;
  // 晚子时 can change the pillars of day and hour. Those of year and month change only at their 节.
  const eightChar = moment.getLunar().getEightChar(movesLateZi ? 1 : 2);
  // Not `arrangeLunar`, because for a birth in a leap month that may be a day of the following
  // month.
  const lunarDateCn = context.solar.getLunar().toString();

  const byClock = eightCharOf(person, settings);
  const bySun = moment.getLunar().getEightChar(byClock.getSect());
  const [told, toldBySun, shown] = [textOf(byClock), textOf(bySun), textOf(eightChar, lunarDateCn)];
  const reasons = [
    toldBySun !== told && '按真太阳时',
    shown !== toldBySun && `晚子时视为${movesLateZi ? '次日' : '当日'}`,
  ];
  return {
    name: person.name || '未命名',
    typeDesc: context.arrangeCharParam.type + genderText(person),
    wuxingju: present(context.wuXingju).desc(),
    sevenStarFixed: context.sevenStarFixed.name,
    ziDou: context.ziDou,
    mingzhu: context.mingMaster.name,
    shenzhu: context.shenMaster.name,
    localTimeDate: input.getLocalDateStr(),
    clockTime: input.getSolarDateStr(),
    lunarDateCn,
    bazi: eightChar.getPillars().map(pillarOf),
    reasons: shown === told ? [] : reasons.filter((reason) => reason !== false),
  };
}

const textOf = (eightChar: EightChar, lunarDate = eightChar.getLunar().toString()): string =>
  [lunarDate, ...eightChar.getPillars()].join(' ');

const pillarOf = (gz: string): ChartPillar => ({
  gz,
  wx: WX_MAP[LunarUtil.WU_XING_GAN.get(gz.charAt(0)) ?? ''] ?? '',
});
