import { DizhiCollection } from '../core/dizhi';
import { hourPosition, TianGanCollection } from '../core/tiangan';

const STEMS = TianGanCollection.tianGanList.map(({ name }) => name);
const BRANCHES = DizhiCollection.dizhiList.map(({ name }) => name);

const JIA_ZI: readonly string[] = Array.from(
  { length: 60 },
  (_, i) => `${STEMS[i % 10]}${BRANCHES[i % 12]}`,
);
const JIA_ZI_INDEX: ReadonlyMap<string, number> = new Map(JIA_ZI.map((pair, i) => [pair, i]));

/** One name for every two pairs, from 甲子 乙丑. */
const NA_YIN_NAMES = (
  '海中金 炉中火 大林木 路旁土 剑锋金 山头火 涧下水 城头土 白蜡金 杨柳木 ' +
  '泉中水 屋上土 霹雳火 松柏木 长流水 沙中金 山下火 平地木 壁上土 金箔金 ' +
  '覆灯火 天河水 大驿土 钗钏金 桑柘木 大溪水 沙中土 天上火 石榴木 大海水'
).split(' ');
const NA_YIN: ReadonlyMap<string, string> = new Map(
  JIA_ZI.map((pair, i) => [pair, NA_YIN_NAMES[i >> 1] ?? '']),
);

const GAN: readonly string[] = ['', ...STEMS];
const ZHI: readonly string[] = ['', ...BRANCHES];
const XUN: readonly string[] = ['甲子', '甲戌', '甲申', '甲午', '甲辰', '甲寅'];
const XUN_KONG: readonly string[] = ['戌亥', '申酉', '午未', '辰巳', '寅卯', '子丑'];

const MONTH: readonly string[] = ['', ...'正二三四五六七八九十冬腊'.split('')];
const DAY: readonly string[] = [
  '',
  ...'一二三四五六七八九十'.split('').map((n) => `初${n}`),
  ...'一二三四五六七八九'.split('').map((n) => `十${n}`),
  '二十',
  ...'一二三四五六七八九'.split('').map((n) => `廿${n}`),
  '三十',
];

const lunarMonthNameMap: ReadonlyMap<string, string> = new Map([
  ...MONTH.slice(1).map((name, i): [string, string] => [`${i + 1}`, name]),
  ...['一', ...MONTH.slice(2, 11), '十一', '十二'].map((name, i): [string, string] => [
    `${-(i + 1)}`,
    `闰${name}`,
  ]),
]);
const lunarDayMap: ReadonlyMap<string, string> = new Map(
  DAY.slice(1).map((name, i) => [`${i + 1}`, name]),
);
const monthCnList: readonly string[] = MONTH.slice(1).map((name) => `${name}月`);

const WU_XING_GAN: ReadonlyMap<string, string> = new Map(
  TianGanCollection.tianGanList.map(({ name, wuxing }) => [name, wuxing.desc()]),
);
const WU_XING_ZHI: ReadonlyMap<string, string> = new Map(
  DizhiCollection.dizhiList.map(({ name, wuxing }) => [name, wuxing.desc()]),
);

/** 地支藏干, the main stem (本气) first. */
const ZHI_HIDE_GAN: ReadonlyMap<string, readonly string[]> = new Map([
  ['子', ['癸']],
  ['丑', ['己', '癸', '辛']],
  ['寅', ['甲', '丙', '戊']],
  ['卯', ['乙']],
  ['辰', ['戊', '乙', '癸']],
  ['巳', ['丙', '戊', '庚']],
  ['午', ['丁', '己']],
  ['未', ['己', '丁', '乙']],
  ['申', ['庚', '壬', '戊']],
  ['酉', ['辛']],
  ['戌', ['戊', '辛', '丁']],
  ['亥', ['壬', '甲']],
]);

/** Position of a pair in the sixty-cycle, or −1. */
function getJiaZiIndex(pair: string): number {
  return JIA_ZI_INDEX.get(pair) ?? -1;
}

/** The two-hour block of a clock text HH:mm, 0 (子) to 11 (亥); 0 for anything else. */
function getTimeZhiIndex(clock?: string | null): number {
  const time = clock?.slice(0, 5) ?? '';
  for (let block = 1; block < 12; block++) {
    const from = `${2 * block - 1}`.padStart(2, '0');
    const to = `${2 * block}`.padStart(2, '0');
    if (time >= `${from}:00` && time <= `${to}:59`) return block;
  }
  return 0;
}

/** The 旬 of a pair, 0 for that of 甲子 to 5 for that of 甲寅. */
function getXunIndex(pair: string): number {
  const stem = Math.max(0, GAN.indexOf(pair.charAt(0)));
  const branch = Math.max(0, ZHI.indexOf(pair.charAt(1)));
  return Math.floor((stem - branch + (stem < branch ? 12 : 0)) / 2);
}

/** The pillar of an hour, 0 (子) to 11 (亥), by the day's stem. Empty if the text is no stem. */
export function hourGanZhiOf(dayGan: string, hour: number): string {
  const day = STEMS.indexOf(dayGan);
  return day < 0 ? '' : (JIA_ZI[hourPosition(day, hour)] ?? '');
}

/** The tables of the sixty-cycle and of the names of lunar months and days. */
export const LunarUtil = {
  JIA_ZI,
  NA_YIN,
  GAN,
  ZHI,
  XUN,
  XUN_KONG,
  MONTH,
  DAY,
  lunarMonthNameMap,
  lunarDayMap,
  monthCnList,
  WU_XING_GAN,
  WU_XING_ZHI,
  ZHI_HIDE_GAN,
  /** 寅, the branch of the first month. */
  BASE_MONTH_ZHI_INDEX: 2,

  getJiaZiIndex,
  getTimeZhiIndex,
  getXunIndex,

  convertTime(clock?: string | null): string {
    return ZHI[getTimeZhiIndex(clock) + 1] ?? '';
  },

  getXun(pair: string): string {
    return XUN[getXunIndex(pair)] ?? '';
  },

  /** 旬空: the two void branches of the pair's 旬. */
  getXunKong(pair: string): string {
    return XUN_KONG[getXunIndex(pair)] ?? '';
  },
};
