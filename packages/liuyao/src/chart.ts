/*
 * Turns a moment and a way of casting into a complete chart. The moment becomes a lunar date, the
 * date and the input give six line values, and these give the yin and yang bits and the moving
 * positions by which 本卦 and 变卦 are looked up. One line reader, bound to the day, the month and the
 * palace of 本卦, then describes the lines of both. Arrays of lines start at the bottom, so position
 * p is at index p - 1. An invalid moment or missing numbers throw before a chart exists.
 */
import { hourGanZhiOf, type Lunar, LunarUtil, Solar } from '@vondrel/engine';
import {
  castDayLunar,
  guaToYaoValues,
  isMovingOf,
  isYinOf,
  numberToGua,
  timeToGua,
} from './casting';
import {
  calcHeChong,
  calcLiuQin,
  calcLiuShen,
  calcWangShuai,
  findFuShen,
  ganZhiInfo,
  yaoGanZhiOf,
} from './rules';
import { calcShenSha } from './shenSha';
import {
  BA_GUA,
  combineYao,
  DIZHI_WUXING,
  findGuaByYao,
  GONG_SEQ_NAME,
  type GuaRecord,
} from './tables';
import type { BianYao, GuaInfo, LiuYaoChart, LiuYaoInput, TimeInfo, YaoRecord } from './types';

const POSITIONS = [1, 2, 3, 4, 5, 6];

export function buildTimeInfo(lunar: Lunar, askTime: Solar): TimeInfo {
  const monthGanZhi = lunar.getMonthInGanZhiExact();
  // Only the day pillar, and what follows from it, belongs to the cast day. The solar and lunar
  // texts below keep the civil date, so 2024-02-09 23:30 shows 腊月三十 but has the day 甲辰.
  const dayGanZhi = castDayLunar(askTime, lunar).getDayInGanZhi();
  const dayGan = dayGanZhi.at(0) ?? '';
  // The slice cuts off the seconds: 10:30:40 is shown as 10:30. The hour stem is counted from the
  // stem of the cast day, so 23:30 before a 甲 day is 甲子.
  return {
    solar: lunar.getSolar().toYmdHms().slice(0, -3),
    lunar: `${lunar.getMonthInChinese()}月${lunar.getDayInChinese()}`,
    yearGanZhi: lunar.getYearInGanZhiExact(),
    monthGanZhi,
    dayGanZhi,
    hourGanZhi: hourGanZhiOf(dayGan, lunar.getTimeZhiIndex()),
    monthJian: monthGanZhi.at(-1) ?? '',
    dayChen: dayGanZhi.at(-1) ?? '',
    dayGan,
    xunKong: [...LunarUtil.getXunKong(dayGanZhi)],
  };
}

/**
 * Before 1.0.0, charts were stored without it. Those that other users send may lack the day, too, and
 * then have none.
 */
export const xunKongOf = ({ xunKong, dayGanZhi }: TimeInfo): readonly string[] =>
  xunKong ?? (LunarUtil.getJiaZiIndex(dayGanZhi) < 0 ? [] : [...LunarUtil.getXunKong(dayGanZhi)]);

/**
 * The trigram indexes of a record start at 0, unlike the numbers 1 to 8 of a cast. `yao` holds
 * bits, 1 for yang and 0 for yin, and so doesn't tell which lines move.
 */
export function toGuaInfo(gua: GuaRecord): GuaInfo {
  return {
    name: gua.name,
    symbol: '',
    upperName: BA_GUA[gua.upper]?.name ?? '',
    lowerName: BA_GUA[gua.lower]?.name ?? '',
    gong: gua.gong,
    gongWuxing: gua.gongWuxing,
    gongSeq: gua.gongSeq,
    gongSeqName: GONG_SEQ_NAME[gua.gongSeq] ?? '',
    shiPos: gua.shiPos,
    yingPos: gua.yingPos,
    heChong: calcHeChong(gua),
    yao: combineYao(gua.lower, gua.upper),
  };
}

/**
 * Without a moving line `bianGua` is null and `bianYaoList` is empty. Otherwise `bianYaoList` has
 * all six lines of 变卦, while `yaoList` carries a changed line at the moving positions only.
 */
export function buildLiuYaoChart(input: LiuYaoInput): LiuYaoChart {
  const askTime = readAskTime(input.askTime);
  const lunar = askTime.getLunar();
  const timeInfo = buildTimeInfo(lunar, askTime);
  const values = yaoValuesOf(input, lunar, askTime);

  const bits = values.map((value) => (isYinOf(value) ? 0 : 1));
  const movingPositions = POSITIONS.filter((pos) => isMovingOf(values[pos - 1] ?? 0));
  const ben = requireGua(bits);
  // Only moving lines flip: 1 1 1 0 0 0 with 1, 3 and 6 moving becomes 0 1 0 0 0 1.
  const bian =
    movingPositions.length > 0
      ? requireGua(bits.map((bit, i) => (movingPositions.includes(i + 1) ? 1 - bit : bit)))
      : undefined;

  const lineOf = lineReader(timeInfo, ben.gongWuxing);
  const hidden = findFuShen(ben);
  const yaoList = POSITIONS.map((pos): YaoRecord => {
    const moving = movingPositions.includes(pos);
    const under = hidden.find((item) => item.pos === pos);
    // The empty defaults are never shown, because `fuShen` is null when no hidden line is found.
    const { liuQin = '', ganZhi = '', dizhi = '', wuxing = '' } = under ?? {};
    // The reader returns `moving` as false and both linked lines as null, so its result must be
    // spread first for the values below to win.
    return {
      ...lineOf(ben, pos),
      moving,
      fuShen: under ? { liuQin, ganZhi, dizhi, wuxing } : null,
      bianYao: moving && bian ? bianYaoOf(lineOf(bian, pos)) : null,
    };
  });
  const shiYao = yaoList[ben.shiPos - 1];

  // `numbers` and `backs` appear only for the methods they belong to. They are copies, so a later
  // change to the input arrays doesn't reach the chart.
  return {
    method: input.method,
    question: input.question ?? '',
    category: input.category ?? '',
    timeInfo,
    benGua: toGuaInfo(ben),
    bianGua: bian ? toGuaInfo(bian) : null,
    yaoList,
    bianYaoList: bian ? POSITIONS.map((pos) => lineOf(bian, pos)) : [],
    shenSha: calcShenSha({
      dayGan: timeInfo.dayGan,
      dayZhi: timeInfo.dayChen,
      monthZhi: timeInfo.monthJian,
      shiPos: ben.shiPos,
      shiYin: shiYao?.yin ?? false,
      shiGan: shiYao?.tiangan ?? '',
      yaoDizhis: yaoList.map((yao) => yao.dizhi),
    }),
    movingPositions,
    ...(isNumberCast(input.method) ? { numbers: [...(input.numbers ?? [])] } : {}),
    ...(input.method === 'ONLINE' && input.backs ? { backs: [...input.backs] } : {}),
  };
}

function readAskTime(askTime: LiuYaoInput['askTime']): Solar {
  if (askTime instanceof Solar) return askTime;
  const time = typeof askTime === 'string' ? parseAskTime(askTime) : askTime;
  // Null, text the parser refuses and an invalid `Date` all end here with the same message.
  if (!time || Number.isNaN(time.getTime())) throw new Error('起卦时间无效，请检查日期和时间');
  return Solar.fromDate(new Date(time));
}

/** Undefined for 30 February and 24:00, which `Date` would move to a later day. */
function parseAskTime(text: string): Date | undefined {
  // Text that doesn't match leaves every part 0, passes the check below and is left to `Date`,
  // which makes 明天 an invalid date. An absent hour becomes NaN, and NaN > 23 is false, so a plain
  // date passes too.
  const parts = /^\s*(\d{4})\D(\d{1,2})\D(\d{1,2})(?:\D+(\d+))?/.exec(text) ?? [];
  const [, year = 0, month = 0, day = 0, hour = 0] = parts.map(Number);
  // Day 0 of the following month is the last day of this one. `Date` counts months from 0, so
  // (2024, 2, 0) is 29 February and day 30 is refused.
  if (day > new Date(year, month, 0).getDate() || hour > 23) return undefined;
  // `Date` reads a date without a time as midnight in UTC.
  return new Date(/^\d{4}-\d{2}-\d{2}$/.test(text) ? `${text}T00:00` : text);
}

function isNumberCast(method: string): boolean {
  return method === 'NUMBER_1' || method === 'NUMBER_2';
}

/**
 * Given lines can have any number of moving ones, but a cast from numbers or time has exactly one.
 * A method that isn't named here is cast from the time.
 */
function yaoValuesOf(input: LiuYaoInput, lunar: Lunar, askTime: Solar): number[] {
  const { method, yao, numbers = [] } = input;
  if (method === 'ONLINE' || method === 'MANUAL') {
    if (yao?.length !== 6) {
      throw new Error('在线起卦/手动排卦需要提供 6 个爻值（6/7/8/9）');
    }
    // This is the caller's own array, so `buildLiuYaoChart` must only read it.
    return yao;
  }
  // The branch index starts at 0 but casting counts from 1: 子 is 1 and 午 is 7.
  const hour = lunar.getTimeZhiIndex() + 1;
  if (isNumberCast(method)) {
    // `numberToGua` puts 1 in place of a missing number, so the count has to be checked before the
    // call.
    if (method === 'NUMBER_1' && numbers.length < 1) throw new Error('单数起卦需要提供报数');
    if (method === 'NUMBER_2' && numbers.length < 2) throw new Error('双数起卦需要提供报数');
    const cast = numberToGua(method, numbers, hour, { addHourToMoving: input.addHourToMoving });
    return guaToYaoValues(cast.upper, cast.lower, cast.moving);
  }
  const cast = timeToGua(lunar, hour, castDayLunar(askTime, lunar));
  return guaToYaoValues(cast.upper, cast.lower, cast.moving);
}

function requireGua(bits: number[]): GuaRecord {
  const gua = findGuaByYao(bits);
  if (!gua) throw new Error('卦象解析失败：阴阳组合不合法');
  return gua;
}

/** Reads the lines of 本卦 and of 变卦. The 六亲 of both follow from the palace of 本卦. */
function lineReader(
  timeInfo: TimeInfo,
  gongWuxing: string,
): (gua: GuaRecord, pos: number) => YaoRecord {
  // The six spirits and the month's element depend on the time alone, so they are worked out once
  // and shared by all lines read later.
  const liuShen = calcLiuShen(timeInfo.dayGan);
  const monthWuxing = DIZHI_WUXING[timeInfo.monthJian] ?? '';
  return (gua, pos) => {
    const ganZhi = yaoGanZhiOf(gua, pos);
    const { tiangan, dizhi, wuxing, naYin } = ganZhiInfo(ganZhi);
    // `moving`, `fuShen` and `bianYao` are neutral values here. `buildLiuYaoChart` replaces them
    // for 本卦, while the lines in `bianYaoList` keep them.
    return {
      pos,
      yin: combineYao(gua.lower, gua.upper)[pos - 1] === 0,
      moving: false,
      ganZhi,
      tiangan,
      dizhi,
      wuxing,
      naYin,
      liuQin: calcLiuQin(gongWuxing, wuxing),
      liuShen: liuShen[pos - 1] ?? '',
      isShi: gua.shiPos === pos,
      isYing: gua.yingPos === pos,
      kong: timeInfo.xunKong.includes(dizhi),
      wangShuai: calcWangShuai(monthWuxing, wuxing),
      fuShen: null,
      bianYao: null,
    };
  };
}

/**
 * Drops the rest of the line, so the 旺衰 and 旬空 of a changed line have to be read from
 * `bianYaoList`.
 */
function bianYaoOf({ yin, ganZhi, dizhi, wuxing, liuQin }: YaoRecord): BianYao {
  return { yin, ganZhi, dizhi, wuxing, liuQin };
}
