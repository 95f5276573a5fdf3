/** Trigrams, palaces and the sixty-four hexagrams, with the base tables of the whole engine. */

import { KE_BY_NAME, LunarUtil, SHENG_BY_NAME } from '@vondrel/engine';

/**
 * Without the first entry of the library's list, 甲 has index 0, which the lookups by position rely
 * on.
 */
export const TIAN_GAN = LunarUtil.GAN.slice(1);
/**
 * Here 子 has index 0; the counts modulo 12 start from it.
 */
export const DI_ZHI = LunarUtil.ZHI.slice(1);
export const JIA_ZI_60 = LunarUtil.JIA_ZI;

/**
 * An unknown key gives undefined at run time, so callers supply a fallback or compare with a known
 * element.
 */
type ElementMap = Readonly<Record<string, string>>;
/**
 * Works because no value occurs twice in the two cycles; of two equal values only the last would
 * survive.
 */
const reversed = (pairs: ReadonlyMap<string, string>): ElementMap =>
  Object.fromEntries([...pairs].map(([one, other]) => [other, one]));

export const DIZHI_WUXING: ElementMap = Object.fromEntries(LunarUtil.WU_XING_ZHI);
/**
 * WO_SHENG[木] is 火, what the key generates; SHENG_WO[火] is 木, what generates the key.
 */
export const WO_SHENG: ElementMap = Object.fromEntries(SHENG_BY_NAME);
export const SHENG_WO = reversed(SHENG_BY_NAME);
/**
 * WO_KE[木] is 土, what the key controls; KE_WO[土] is 木, what controls the key.
 */
export const WO_KE: ElementMap = Object.fromEntries(KE_BY_NAME);
export const KE_WO = reversed(KE_BY_NAME);

/**
 * `index` is the place in BA_GUA, by which hexagrams refer to their trigrams.
 */
export interface Trigram {
  index: number;
  name: string;
  symbol: string;
  nature: string;
  wuxing: string;
  /** Three line bits, bottom first; 1 is yang. */
  yao: number[];
  /** 纳甲 of lines 1 to 3 when this is the lower trigram. */
  naJiaInner: string[];
  /** 纳甲 of lines 4 to 6 when this is the upper trigram. */
  naJiaOuter: string[];
}

/** In pre-heaven order: a trigram's casting number is its index plus one. */
export const BA_GUA: readonly Trigram[] = [
  ['乾', '☰', '天', '金', '111', '甲子 甲寅 甲辰', '壬午 壬申 壬戌'],
  ['兑', '☱', '泽', '金', '110', '丁巳 丁卯 丁丑', '丁亥 丁酉 丁未'],
  ['离', '☲', '火', '火', '101', '己卯 己丑 己亥', '己酉 己未 己巳'],
  ['震', '☳', '雷', '木', '100', '庚子 庚寅 庚辰', '庚午 庚申 庚戌'],
  ['巽', '☴', '风', '木', '011', '辛丑 辛亥 辛酉', '辛未 辛巳 辛卯'],
  ['坎', '☵', '水', '水', '010', '戊寅 戊辰 戊午', '戊申 戊戌 戊子'],
  ['艮', '☶', '山', '土', '001', '丙辰 丙午 丙申', '丙戌 丙子 丙寅'],
  ['坤', '☷', '地', '土', '000', '乙未 乙巳 乙卯', '癸丑 癸亥 癸酉'],
].map(
  ([name = '', symbol = '', nature = '', wuxing = '', yao = '', inner = '', outer = ''], i) => ({
    index: i,
    name,
    symbol,
    nature,
    wuxing,
    yao: [...yao].map(Number),
    naJiaInner: inner.split(' '),
    naJiaOuter: outer.split(' '),
  }),
);

/**
 * This and the next two arrays are read with the same index, the place of a hexagram within its
 * palace, 0 to 7.
 */
export const GONG_SEQ_NAME = ['本宫', '一世', '二世', '三世', '四世', '五世', '游魂', '归魂'];
export const SHI_POS_BY_SEQ = [6, 1, 2, 3, 4, 5, 4, 3];
/**
 * Three lines away from the world line: 6 goes with 3, and 1 with 4.
 */
export const YING_POS_BY_SEQ = [3, 4, 5, 6, 1, 2, 1, 6];

/** Hexagram name, upper trigram, lower trigram. */
type GongEntry = [name: string, upper: number, lower: number];

export interface GongRow {
  gong: string;
  wuxing: string;
  gua: GongEntry[];
}

const GONG_TABLE = [
  [
    '乾',
    '金',
    '乾为天/乾/乾 天风姤/乾/巽 天山遁/乾/艮 天地否/乾/坤 风地观/巽/坤 山地剥/艮/坤 火地晋/离/坤 火天大有/离/乾',
  ],
  [
    '坎',
    '水',
    '坎为水/坎/坎 水泽节/坎/兑 水雷屯/坎/震 水火既济/坎/离 泽火革/兑/离 雷火丰/震/离 地火明夷/坤/离 地水师/坤/坎',
  ],
  [
    '艮',
    '土',
    '艮为山/艮/艮 山火贲/艮/离 山天大畜/艮/乾 山泽损/艮/兑 火泽睽/离/兑 天泽履/乾/兑 风泽中孚/巽/兑 风山渐/巽/艮',
  ],
  [
    '震',
    '木',
    '震为雷/震/震 雷地豫/震/坤 雷水解/震/坎 雷风恒/震/巽 地风升/坤/巽 水风井/坎/巽 泽风大过/兑/巽 泽雷随/兑/震',
  ],
  [
    '巽',
    '木',
    '巽为风/巽/巽 风天小畜/巽/乾 风火家人/巽/离 风雷益/巽/震 天雷无妄/乾/震 火雷噬嗑/离/震 山雷颐/艮/震 山风蛊/艮/巽',
  ],
  [
    '离',
    '火',
    '离为火/离/离 火山旅/离/艮 火风鼎/离/巽 火水未济/离/坎 山水蒙/艮/坎 风水涣/巽/坎 天水讼/乾/坎 天火同人/乾/离',
  ],
  [
    '坤',
    '土',
    '坤为地/坤/坤 地雷复/坤/震 地泽临/坤/兑 地天泰/坤/乾 雷天大壮/震/乾 泽天夬/兑/乾 水天需/坎/乾 水地比/坎/坤',
  ],
  [
    '兑',
    '金',
    '兑为泽/兑/兑 泽水困/兑/坎 泽地萃/兑/坤 泽山咸/兑/艮 水山蹇/坎/艮 地山谦/坤/艮 雷山小过/震/艮 雷泽归妹/震/兑',
  ],
];

/**
 * 天风姤/乾/巽 becomes ['天风姤', 0, 4].
 */
function readEntry(cell: string): GongEntry {
  const [name = '', upper = '', lower = ''] = cell.split('/');
  return [name, trigramIndex(upper), trigramIndex(lower)];
}

/**
 * Gives -1 for an unknown name and does not throw, so a misspelt cell would pass unnoticed here.
 */
function trigramIndex(name: string): number {
  return BA_GUA.findIndex((gua) => gua.name === name);
}

export const GONG_GUA: readonly GongRow[] = GONG_TABLE.map(
  ([gong = '', wuxing = '', cells = '']) => ({
    gong,
    wuxing,
    gua: cells.split(' ').map(readEntry),
  }),
);

/**
 * `index` counts through all palaces, `gongSeq` only within one, where 0 is the pure hexagram.
 * `upper` and `lower` are indexes into BA_GUA.
 */
export interface GuaRecord {
  index: number;
  name: string;
  upper: number;
  lower: number;
  gong: string;
  gongWuxing: string;
  gongSeq: number;
  shiPos: number;
  yingPos: number;
}

export const GUA_64: readonly GuaRecord[] = GONG_GUA.flatMap(({ gong, wuxing, gua }, row) =>
  gua.map(([name, upper, lower], seq) => ({
    index: row * 8 + seq,
    name,
    upper,
    lower,
    gong,
    gongWuxing: wuxing,
    gongSeq: seq,
    shiPos: SHI_POS_BY_SEQ[seq] ?? 0,
    yingPos: YING_POS_BY_SEQ[seq] ?? 0,
  })),
);

/**
 * Names must be unique, as a later hexagram would replace an earlier one of the same name.
 */
export const GUA_BY_NAME: ReadonlyMap<string, GuaRecord> = new Map(
  GUA_64.map((gua) => [gua.name, gua]),
);

/** The six line bits of a hexagram, bottom first. */
export function combineYao(lowerIndex: number, upperIndex: number): number[] {
  // The lower trigram comes first: 坎 below 坤 gives 0, 1, 0, 0, 0, 0. An unknown index adds no
  // bits, so the result is shorter than six.
  return [...(BA_GUA[lowerIndex]?.yao ?? []), ...(BA_GUA[upperIndex]?.yao ?? [])];
}

/**
 * The inverse of combineYao. Bits may be numbers or digit strings, since they are compared as
 * text, but a boolean matches nothing.
 */
export function findGuaByYao(bits: readonly unknown[]): GuaRecord | undefined {
  if (bits.length !== 6) return undefined;
  const digits = bits.map(String);
  // Compares three bits from `from` upwards. 1, 1, 1, 0, 0, 0 gives 乾 below and 坤 above, which is
  // 地天泰.
  const trigramOf = (from: number): number => {
    const pattern = digits.slice(from, from + 3).join('');
    return BA_GUA.findIndex((gua) => gua.yao.join('') === pattern);
  };
  const lower = trigramOf(0);
  const upper = trigramOf(3);
  if (lower < 0 || upper < 0) return undefined;
  return GUA_64.find((gua) => gua.lower === lower && gua.upper === upper);
}
