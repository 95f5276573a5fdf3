/*
 * Turns a moment and a set of rules into a complete qimen board. The steps depend on each other:
 * the normalised time gives the bureau, the bureau gives the earth plate, and from these one of
 * two layouts places stems, stars, doors and gods. Each palace is then assembled from the shared
 * results, and verdicts are added last, once all palaces exist. Rules that the input leaves out
 * come from the usual configuration.
 */
import { Solar } from '@vondrel/engine';
import { changShengOf, changShengOfGan } from './changSheng';
import { calcPalaceJiXiong, emptyPalaceOf, palaceReadingOf } from './detail';
import { calcDiPan, type GongMap } from './diPan';
import { calcFeiPan } from './feiPan';
import { GAN_WUXING, jiaZiIndex, xunShouYiOf } from './ganZhi';
import { jiXingRowOf, ruMuRowOf } from './jiXingRuMu';
import { calcJu } from './ju';
import { calcAnGan, calcAnZhi, calcMaXing, calcXunKong, maXingAt } from './marks';
import { gongZhisInDisplayOrder, JIU_GONG_ORDER } from './palaces';
import type { PanInput, PanResult } from './plate';
import { menGongSiXiangOf } from './relations';
import { DEFAULT_QIMEN_CONFIG as USUAL } from './settings';
import { KONG_TOKENS } from './settingValues';
import { normalizeQimenTime, type QimenTime, solarToMinuteString } from './time';
import type { ChangShengMode, QimenApplied, QimenChart, QimenInput, QimenPalace } from './types';
import { normalizeWangShuaiConfig } from './wangShuai';
import { calcZhuanPan } from './zhuanPan';

/**
 * Written into each board as part of `engineVersion`.
 */
export const QIMEN_ENGINE_VERSION = '0.1.0';

/** Builds the whole board. Throws an error that users can read if that is not possible. */
export function buildQimenChart(input: QimenInput): QimenChart {
  // Comes first because it also copes with a missing input, which the destructuring below would
  // meet with a plain TypeError.
  const moment = readMoment(input);
  // These defaults replace only undefined; a null goes on to the checks below and is refused
  // there.
  const { jia = USUAL.jia, dish = USUAL.dish, juMethod = USUAL.juMethod } = input;
  if (jia !== 'SHI') {
    throw new Error(`[qimen] 暂不支持「${jia}」：目前只有时家奇门`);
  }
  if (dish !== 'ZHUANPAN' && dish !== 'FEIPAN') {
    throw new Error(`[qimen] 暂不支持盘型「${dish}」：目前只有转盘与飞盘`);
  }
  if (input.yinPan === true) throw new Error('[qimen] 暂不支持阴盘排法');

  // The rules with their defaults filled in. The layout and the palaces read them from here, so
  // that the saved rules match those that were used.
  const applied = appliedOf(input, juMethod);
  const time = normalizeQimenTime(moment, input.trueSolarMinutes, input.ziShi);
  // The order matters: the corrected time and the chosen method must come after the spread to
  // override the raw values of the input.
  const ju = calcJu({ ...input, askTime: time.solar, juMethod });
  const diPan = calcDiPan(ju.dun, ju.number);
  // `xunIndex` is the place of the hour within its ten, 1 to 10: an index of 13 in the sixty gives
  // 13 % 10 + 1 = 4.
  const panInput: PanInput = {
    dun: ju.dun,
    diPan,
    xunShouYi: xunShouYiOf(time.hourGanZhi) ?? '戊',
    hourGan: time.hourGanZhi.charAt(0),
    xunIndex: (jiaZiIndex(time.hourGanZhi) % 10) + 1,
    centerGong: applied.centerGong,
    tianQin: applied.tianQin,
    godStyle: applied.godStyle,
    zhiFuAnchor: juMethod === 'HUANJU' ? 'nextGong' : 'standard',
  };
  // Both layouts take the same input and return the same shape, so nothing below depends on the
  // dish. The extra `feiPan` settings apply to one of them only.
  const pan = dish === 'FEIPAN' ? calcFeiPan(panInput, input.feiPan) : calcZhuanPan(panInput);
  const xunKong = calcXunKong(time);
  const maXing = calcMaXing(time, input.maStars);

  const chart: QimenChart = {
    engineVersion: `qimen/${QIMEN_ENGINE_VERSION}`,
    jia,
    dish,
    yinPan: false,
    applied,
    timeInfo: {
      solar: solarToMinuteString(time.solar),
      lunar: time.lunarLabel,
      yearGanZhi: time.yearGanZhi,
      monthGanZhi: time.monthGanZhi,
      dayGanZhi: time.dayGanZhi,
      hourGanZhi: time.hourGanZhi,
      jieQi: time.prevJieQiName,
      jieQiTime: time.prevJieQiSolar ? solarToMinuteString(time.prevJieQiSolar) : '',
      daysFromJieQi: time.daysFromJieQi,
    },
    ju,
    zhiFuZhiShi: {
      xing: pan.zhiFu.xing,
      yuanGong: pan.zhiFu.yuanGong,
      luoGong: pan.zhiFu.luoGong,
      men: pan.zhiShi.men,
      menYuanGong: pan.zhiShi.yuanGong,
      menLuoGong: pan.zhiShi.luoGong,
    },
    xunShou: panInput.xunShouYi,
    xunKong,
    palaces: JIU_GONG_ORDER.map((gong) =>
      palaceAt(gong, { input, applied, time, diPan, pan, xunKong, maXing }),
    ),
    maXing,
    shenSha: [],
    trace: {
      jieQi: time.prevJieQiName,
      yuan: ju.yuan,
      fuTou: ju.fuTou,
      method: juMethod,
      dun: ju.dun,
      yuanFromFuTou: ju.yuan,
      daysFromJieQi: time.daysFromJieQi,
      hoursFromJieQi: time.hoursFromJieQi,
    },
  };
  // Patterns are left out only for an explicit false.
  return judged(chart, input.showPatterns !== false);
}

/**
 * A Solar is used as it is and a valid Date is converted. Everything else, text included, reaches
 * the single error at the end.
 */
function readMoment(input: QimenInput): Solar {
  const time = input?.askTime;
  if (time instanceof Solar) return time;
  if (time instanceof Date && !Number.isNaN(time.getTime())) {
    // The conversion can throw for a Date that is valid in itself. The empty catch lets this case
    // fall through to the message for users.
    try {
      // `fromDate` clears the milliseconds of its argument, so it gets a copy.
      return Solar.fromDate(new Date(time));
    } catch {
      // Not a moment either: one of the ten days that October 1582 skips.
    }
  }
  throw new Error('[qimen] 起局时刻无效，请检查日期与时间');
}

/** Saved with the board. Rules that were not given have no key in it. */
function appliedOf(input: QimenInput, juMethod: string): QimenApplied {
  const { runDays, runAnchor, shenShaPreset } = input;
  // Spreading false adds no property, which keeps the optional keys out. The other rules are
  // always written, with the usual value if none was given.
  return {
    juMethod,
    ...(runDays !== undefined && { runDays }),
    ...(runAnchor !== undefined && { runAnchor }),
    anGanMethod: input.anGanMethod ?? USUAL.anGanMethod,
    godStyle: input.godStyle ?? USUAL.godStyle,
    ...(shenShaPreset !== undefined && { shenShaPreset }),
    palaceHintFullName: input.palaceHintFullName !== false,
    centerGong: input.centerGong ?? USUAL.centerGong,
    tianQin: input.tianQin ?? USUAL.tianQin,
    wangShuai: normalizeWangShuaiConfig(input.wangShuai),
    ruMuMode: input.ruMuMode ?? USUAL.ruMuMode,
  };
}

/**
 * Computed once per board and shared by the nine palaces.
 */
interface Parts {
  input: QimenInput;
  applied: QimenApplied;
  time: QimenTime;
  diPan: GongMap;
  pan: PanResult;
  xunKong: QimenChart['xunKong'];
  maXing: QimenChart['maXing'];
}

/**
 * Only reads the shared parts, so the palaces can be built in any order.
 */
function palaceAt(gong: number, parts: Parts): QimenPalace {
  const { input, applied, time, diPan, pan, xunKong, maXing } = parts;
  const palace = emptyPalaceOf(gong);
  // Stays undefined for a palace without a door, as the helpers below receive it; it becomes null
  // only in the result.
  const men = pan.menAt[gong];
  const tianGan = pan.tianGanAt[gong] ?? null;
  const diGan = diPan[gong] ?? null;
  // A given setting wins, even if it is false, because `??` falls back only for null or undefined.
  // A token then counts only if one of its void branches lies in this palace.
  const kongSources = KONG_TOKENS.filter(
    (token) =>
      (input.kongWang?.[token] ?? USUAL.kongWang.includes(token)) &&
      xunKong[token].some((zhi) => palace.zhi.includes(zhi)),
  );
  const anGan = calcAnGan(applied.anGanMethod, gong, men, diPan, {
    timeGan: time.hourGanZhi.charAt(0),
    zhiShiMenLuoGong: pan.zhiShi.luoGong,
  });
  // The empty palace is spread first so that the computed fields replace its own. Missing values
  // become null rather than undefined, since JSON would drop an undefined field.
  return {
    ...palace,
    shen: pan.shenAt[gong] ?? null,
    xing: pan.xingAt[gong] ?? null,
    men: men ?? null,
    tianGan,
    diGan,
    jiGong: gong === 5 ? (pan.jiGong ?? null) : null,
    anGan: anGan ?? null,
    anZhi: calcAnZhi(gong) ?? null,
    isZhiFu: pan.zhiFu.luoGong === gong,
    isZhiShi: pan.zhiShi.luoGong === gong,
    kongWang: kongSources.length > 0,
    kongSources,
    maXing: maXingAt(maXing, gong),
    changSheng: {
      tian: changShengAt(tianGan, gong, input),
      di: changShengAt(diGan, gong, input),
    },
    menGongSiXiang: menGongSiXiangOf(men, gong)?.type ?? null,
    jiXing: jiXingRowOf(tianGan, gong) ?? null,
    ruMu: ruMuRowOf(tianGan, gong, applied.ruMuMode) ?? null,
  };
}

/** The stem's growth stage at each branch of the palace: 长生/养. */
function changShengAt(gan: string | null, gong: number, input: QimenInput): string | null {
  const { changShengMode = USUAL.changShengMode, changShengEarthAs = USUAL.changShengEarthAs } =
    input;
  // Typed by mode, so a new mode fails to compile until it has an entry here. Only the chosen
  // function runs.
  const stages: Record<ChangShengMode, (zhi: string) => string | undefined> = {
    gan: (zhi) => changShengOfGan(gan ?? '', zhi),
    wuxing: (zhi) => changShengOf(GAN_WUXING.get(gan ?? '') ?? '', zhi, changShengEarthAs),
  };
  // A palace without a stem looks up '', which has no start branch. Each stage is then undefined,
  // `flatMap` drops it, and the empty text becomes null.
  const stageAt = stages[changShengMode];
  return (
    gongZhisInDisplayOrder(gong)
      .flatMap((zhi) => stageAt(zhi) ?? [])
      .join('/') || null
  );
}

/** Adds the verdicts, which depend on the palaces of the whole board. */
function judged(chart: QimenChart, showPatterns: boolean): QimenChart {
  // Changes the palaces in place and returns the same chart. It must run after all of them are
  // assembled, because each reading receives the whole board.
  for (const palace of chart.palaces) {
    const reading = palaceReadingOf(chart, palace);
    palace.jiXiong = calcPalaceJiXiong(reading);
    // The verdict above is set in either case; this switch affects only the list of patterns.
    if (showPatterns) {
      palace.patterns = reading.patterns.map(({ label, source }) => ({
        name: label,
        kind: 'xiong',
        source,
      }));
    }
  }
  return chart;
}
