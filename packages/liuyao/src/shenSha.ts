/*
 * Looks up the named markers of a chart from its day, its month and its world line. Fixed tables,
 * keyed by stem, by branch or by 三合 group, hold the values, and calcShenSha collects them into the
 * groups that are saved with the chart. Markers without a value are dropped, except those of the
 * hexagram group, which show 无 instead.
 */
import { calcGuaShenZhi, calcShiShenZhi } from './rules';
import { DI_ZHI, TIAN_GAN } from './tables';
import type { ShenSha, ShenShaItem } from './types';

/**
 * Values are matched to stems by position, so a row needs ten entries from 甲 to 癸. An entry may
 * hold two branches: 丑未 for 甲 stays one string.
 */
const byGan = (values: string): Readonly<Record<string, string>> =>
  Object.fromEntries(values.split(' ').map((value, i) => [TIAN_GAN[i] ?? '', value]));

/** 羊刃 of the yin stems is meant (docs/rules-of-the-craft.md). */
const BY_DAY_GAN: readonly [name: string, values: Readonly<Record<string, string>>][] = [
  ['天乙贵人', byGan('丑未 子申 亥酉 亥酉 丑未 子申 丑未 午寅 卯巳 卯巳')],
  ['禄神', byGan('寅 卯 巳 午 巳 午 申 酉 亥 子')],
  ['羊刃', byGan('卯 寅 午 巳 午 巳 酉 申 子 亥')],
  ['文昌', byGan('巳 午 申 酉 申 酉 亥 子 寅 卯')],
];

/**
 * Used as the keys of the tables below, so the type check demands a value for each group in a row.
 */
export type SanHeGroup = 'shenzi' | 'yinwu' | 'siyou' | 'haimao';

/** The 三合局 of a branch; any other text gives 亥卯未. */
export function sanHeGroup(zhi: string): SanHeGroup {
  if (['申', '子', '辰'].includes(zhi)) return 'shenzi';
  if (['寅', '午', '戌'].includes(zhi)) return 'yinwu';
  return ['巳', '酉', '丑'].includes(zhi) ? 'siyou' : 'haimao';
}

/**
 * Read with the group of the day branch: a 午 day is 'yinwu', so 驿马 is 申.
 */
const BY_SANHE: readonly [name: string, values: Readonly<Record<SanHeGroup, string>>][] = [
  ['驿马', { shenzi: '寅', yinwu: '申', siyou: '亥', haimao: '巳' }],
  ['咸池', { shenzi: '酉', yinwu: '卯', siyou: '午', haimao: '子' }],
  ['华盖', { shenzi: '辰', yinwu: '戌', siyou: '丑', haimao: '未' }],
  ['将星', { shenzi: '子', yinwu: '午', siyou: '酉', haimao: '卯' }],
  ['劫煞', { shenzi: '巳', yinwu: '亥', siyou: '寅', haimao: '申' }],
  ['灾煞', { shenzi: '午', yinwu: '子', siyou: '卯', haimao: '酉' }],
];

/**
 * Read with the group of the month branch. The values are stems, not branches.
 */
const YUE_DE: Readonly<Record<SanHeGroup, string>> = {
  shenzi: '壬',
  yinwu: '丙',
  siyou: '庚',
  haimao: '甲',
};

/** By month branch. The traditional table itself mixes stems and branches. */
const TIAN_DE: Readonly<Record<string, string>> = {
  寅: '丁',
  卯: '申',
  辰: '壬',
  巳: '辛',
  午: '亥',
  未: '甲',
  申: '癸',
  酉: '寅',
  戌: '丙',
  亥: '乙',
  子: '巳',
  丑: '庚',
};

export function prevZhi(zhi: string): string {
  const index = DI_ZHI.indexOf(zhi);
  // `at(-1)` wraps round, so 子 gives 亥. The check for a negative index must come first, or an
  // unknown branch would also count from the end.
  return index < 0 ? '' : (DI_ZHI.at(index - 1) ?? '');
}

export interface ShenShaContext {
  dayGan: string;
  dayZhi: string;
  monthZhi: string;
  shiPos: number;
  shiYin: boolean;
  /** The stem of the world line. */
  shiGan: string;
  yaoDizhis: string[];
}

/**
 * `yaoDizhis` serves only to test 世身 and 卦身 against the lines; the other markers are not compared
 * with them.
 */
export function calcShenSha(ctx: ShenShaContext): ShenSha {
  const dayGroup = sanHeGroup(ctx.dayZhi);
  const onLines = (zhi: string): string => (ctx.yaoDizhis.includes(zhi) ? zhi : '无');
  return {
    日干系: known(BY_DAY_GAN.map(([name, values]) => ({ name, value: values[ctx.dayGan] ?? '' }))),
    日支系: known(BY_SANHE.map(([name, values]) => ({ name, value: values[dayGroup] }))),
    月支系: known([
      { name: '月德', value: YUE_DE[sanHeGroup(ctx.monthZhi)] },
      { name: '天德', value: TIAN_DE[ctx.monthZhi] ?? '' },
      { name: '天医', value: prevZhi(ctx.monthZhi) },
    ]),
    年支系: [],
    卦体系: [
      { name: '世身', value: onLines(calcShiShenZhi(ctx.shiGan)) },
      { name: '卦身', value: onLines(calcGuaShenZhi(ctx.shiPos, ctx.shiYin)) },
    ],
  };
}

/**
 * Failed lookups arrive as ''. The hexagram group does not pass through here, as its 无 must stay.
 */
function known(items: ShenShaItem[]): ShenShaItem[] {
  return items.filter((item) => item.value !== '');
}
