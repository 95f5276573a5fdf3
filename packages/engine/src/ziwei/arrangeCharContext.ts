import { Lunar, LunarMonth, Solar } from '../calendar';
import { CharConfig, LunarConfigType, ZiShiType } from '../core/charConfig';
import { add, DizhiCollection, type DizhiRecord, ZI } from '../core/dizhi';
import { DateTypeEnum } from '../core/enums';
import type { TianGanRecord } from '../core/tiangan';
import { ObjectUtil, type OrEmpty, present } from '../core/utils';
import type { WuXingJuRecord } from '../core/wuxingju';
import { ArrangeCharParam } from './arrangeCharParam';
import type { InputInfo } from './inputInfo';
import {
  S_HUO_XING,
  S_JU_MEN,
  S_LIAN_ZHEN,
  S_LU_CUN,
  S_PO_JUN,
  S_TAN_LANG,
  S_TIAN_JI,
  S_TIAN_LIANG,
  S_TIAN_TONG,
  S_TIAN_XIANG,
  S_WEN_CHANG,
  S_WEN_QU,
  S_WU_QU,
  type StarRecord,
} from './stars';

const byBranch = (stars: readonly StarRecord[]): ReadonlyMap<DizhiRecord, StarRecord> =>
  new Map(DizhiCollection.dizhiList.map((dizhi, i) => [dizhi, present(stars[i % stars.length])]));

/** 命主, by the branch of the Ming palace. */
const MING_MAP = byBranch([
  S_TAN_LANG,
  S_JU_MEN,
  S_LU_CUN,
  S_WEN_QU,
  S_LIAN_ZHEN,
  S_WU_QU,
  S_PO_JUN,
  S_WU_QU,
  S_LIAN_ZHEN,
  S_WEN_QU,
  S_LU_CUN,
  S_JU_MEN,
]);

/** 身主, by the year branch; the same six twice over. */
const SHEN_MAP = byBranch([
  S_HUO_XING,
  S_TIAN_XIANG,
  S_TIAN_LIANG,
  S_TIAN_TONG,
  S_WEN_CHANG,
  S_TIAN_JI,
]);

/** The dates that the late-Zi rule (晚子时) gives an input. */
interface Dates {
  solar: Solar;
  lunar: Lunar;
  arrangeLunar: Lunar;
}

/** The lunar date on which a chart is arranged, and what follows from it directly. */
export class ArrangeCharContext {
  readonly inputInfo: InputInfo;
  readonly solar: Solar;
  readonly lunar: Lunar;
  readonly arrangeLunar: Lunar;
  readonly arrangeCharParam: ArrangeCharParam;
  readonly mingPalaceDizhi: DizhiRecord;
  /** Set once the palaces have their stems. */
  mingPalaceTianGan: OrEmpty<TianGanRecord> = {};
  readonly shenPalaceDizhi: DizhiRecord;
  /** 七星固定点 */
  readonly sevenStarFixed: DizhiRecord;
  /** Set once the Ming palace has its stem. */
  wuXingju: OrEmpty<WuXingJuRecord> = {};
  readonly mingMaster: StarRecord;
  readonly shenMaster: StarRecord;
  /** 子斗 */
  readonly ziDou: string;

  constructor(inputInfo: InputInfo) {
    this.inputInfo = inputInfo;
    const dates = applyLateZi(inputInfo);
    this.solar = dates.solar;
    this.lunar = dates.lunar;
    this.arrangeLunar = applyLeapMonth(dates.arrangeLunar);
    this.arrangeCharParam = new ArrangeCharParam(this.arrangeLunar, inputInfo.gender);

    const { month, day, hourDizhi, yearDizhi } = this.arrangeCharParam;
    const hours = hourDizhi.index - 1;
    // 安命身宫: from the birth month back, and forward, to the birth hour.
    this.mingPalaceDizhi = add(DizhiCollection.calFromYinAsOne(month), -hours);
    this.shenPalaceDizhi = add(DizhiCollection.calFromYinAsOne(month), hours);
    this.ziDou = add(ZI, hours - (month - 1)).desc();
    this.mingMaster = present(MING_MAP.get(this.mingPalaceDizhi));
    this.shenMaster = present(SHEN_MAP.get(yearDizhi));
    this.sevenStarFixed = add(this.mingPalaceDizhi, day - 1 - (month - 1) - hours);
    inputInfo.arrangeCharContext = this;
  }

  /** Nominal age (虚岁). */
  calAgeByYear(year: number): number {
    return year - this.arrangeCharParam.year + 1;
  }

  /** The year in which the first decade begins. */
  getStartYear(): number {
    return this.arrangeCharParam.year + present(this.wuXingju).juNumber - 1;
  }
}

const wholeMinute = (solar: Solar): Solar =>
  new Solar(solar.year, solar.month, solar.day, solar.hour, solar.minute);

function applyLateZi(input: InputInfo): Dates {
  const keepsDay = CharConfig.getInstance().ziweiCharConfig.ziShiType === ZiShiType.TODY;
  /** The early Zi hour of the same day or of the next one. */
  const toEarlyZi = (solar: Solar): Solar => {
    const moved = solar.next(keepsDay ? 0 : 1);
    moved.setHour(0);
    return moved;
  };

  if (!ObjectUtil.isNull(input.localDateSolar)) {
    const moment = wholeMinute(input.localDateSolar);
    const solar = moment.getHour() === 23 ? toEarlyZi(moment) : moment;
    const lunar = solar.getLunar();
    return { solar, lunar, arrangeLunar: lunar };
  }
  if (input.dateType === DateTypeEnum.SOLAR) {
    const moment = wholeMinute(present(input.solar));
    const lunar = moment.getLunar();
    if (input.hour !== 23) return { solar: moment, lunar, arrangeLunar: lunar };
    const solar = toEarlyZi(moment);
    return { solar, lunar, arrangeLunar: solar.getLunar() };
  }
  const lunar = present(input.lunar);
  if (input.hour !== 23 || keepsDay) {
    return { solar: lunar.getSolar(), lunar, arrangeLunar: lunar };
  }
  const solar = toEarlyZi(lunar.getSolar());
  return { solar, lunar, arrangeLunar: solar.getLunar() };
}

/** 闰月: a birth in a leap month is arranged in the month of its number or in the following one. */
function applyLeapMonth(lunar: Lunar): Lunar {
  if (lunar.getMonth() > 0) return lunar;
  const { lunarConfigType } = CharConfig.getInstance().ziweiCharConfig;
  const staysInMonth =
    lunarConfigType === LunarConfigType.CUR_MONTH ||
    (lunarConfigType === LunarConfigType.MIDDLE_MONTH && lunar.getDay() <= 15);
  if (staysInMonth) return lunar;

  const number = -lunar.getMonth();
  const year = number === 12 ? lunar.getYear() + 1 : lunar.getYear();
  const month = number === 12 ? 1 : number + 1;
  // A month of 29 days has no day 30, so its last day is used.
  const lastDay = present(LunarMonth.fromYm(year, month)).getDayCount();
  return new Lunar(
    year,
    month,
    Math.min(lunar.getDay(), lastDay),
    lunar.getHour(),
    lunar.getMinute(),
  );
}
