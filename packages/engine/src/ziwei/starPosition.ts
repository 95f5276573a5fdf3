import { add, DizhiCollection, type DizhiRecord } from '../core/dizhi';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import { present } from '../core/utils';
import {
  S_BAI_HU,
  S_BING_FU,
  S_BING_FUF,
  S_BO_SHI,
  S_DA_HAOH,
  S_DIAO_KE,
  S_FEI_LIANL,
  S_FU_BING,
  S_GUAN_FU,
  S_GUAN_FUF,
  S_GUAN_SUO,
  S_HUA_GAIG,
  S_HUI_QI,
  S_JIANG_JUN,
  S_JIANG_XING,
  S_JIE_SHAJ,
  S_LI_SHI,
  S_LONG_DED,
  S_PAN_AN,
  S_QING_LONG,
  S_SANG_MEN,
  S_SUI_JIAN,
  S_SUI_PO,
  S_SUI_YI,
  S_TIAN_DED,
  S_TIAN_SHA,
  S_WANG_SHEN,
  S_XIAN_CHIC,
  S_XIAO_HAO,
  S_XIAO_HAOH,
  S_XI_SHEN,
  S_XI_SHENS,
  S_YUE_SHA,
  S_ZAI_SHA,
  S_ZHI_BEI,
  S_ZOU_SHU,
  type StarRecord,
} from './stars';

const toBranches = (names: string): DizhiRecord[] =>
  Array.from(names, (name) => present(DizhiCollection.fetchDizhiByName(name)));

/** A letter for each stem from 甲 to 癸. */
const byStem = (names: string): ReadonlyMap<TianGanRecord, DizhiRecord> => {
  const branches = toBranches(names);
  return new Map(
    TianGanCollection.tianGanList.map((tianGan, i) => [tianGan, present(branches[i])]),
  );
};

/** A letter for each branch from 子 to 亥. */
const byBranch = (names: string): ReadonlyMap<DizhiRecord, DizhiRecord> => {
  const branches = toBranches(names);
  return new Map(DizhiCollection.dizhiList.map((dizhi, i) => [dizhi, present(branches[i])]));
};

/** A letter for each lunar month from 1 to 12. */
const byMonth = (names: string): ReadonlyMap<number, DizhiRecord> =>
  new Map(toBranches(names).map((dizhi, i) => [i + 1, dizhi]));

const boshiList: readonly StarRecord[] = [
  S_BO_SHI,
  S_LI_SHI,
  S_QING_LONG,
  S_XIAO_HAO,
  S_JIANG_JUN,
  S_ZOU_SHU,
  S_FEI_LIANL,
  S_XI_SHEN,
  S_BING_FU,
  S_DA_HAOH,
  S_FU_BING,
  S_GUAN_FU,
];

const liunianList: readonly StarRecord[] = [
  S_SUI_JIAN,
  S_HUI_QI,
  S_SANG_MEN,
  S_GUAN_SUO,
  S_GUAN_FUF,
  S_XIAO_HAOH,
  S_SUI_PO,
  S_LONG_DED,
  S_BAI_HU,
  S_TIAN_DED,
  S_DIAO_KE,
  S_BING_FUF,
];

const jiangQianStarList: readonly StarRecord[] = [
  S_JIANG_XING,
  S_PAN_AN,
  S_SUI_YI,
  S_XI_SHENS,
  S_HUA_GAIG,
  S_JIE_SHAJ,
  S_ZAI_SHA,
  S_TIAN_SHA,
  S_ZHI_BEI,
  S_XIAN_CHIC,
  S_YUE_SHA,
  S_WANG_SHEN,
];

/** 截空: a yang and a yin branch for each stem, which takes the one of its own polarity. */
const jieKong: ReadonlyMap<TianGanRecord, readonly [DizhiRecord, DizhiRecord]> = new Map(
  Array.from('申酉 午未 辰巳 寅卯 子丑 申酉 午未 辰巳 寅卯 子丑'.split(' '), (pair, i) => {
    const [first, second] = toBranches(pair);
    return [present(TianGanCollection.tianGanList[i]), [present(first), present(second)]];
  }),
);

/**
 * 安星: where stars stand by year stem, year branch and lunar month. Some places differ from those
 * in handbooks and are meant (docs/rules-of-the-craft.md).
 */
export const StarPosition = {
  /** 禄存 */
  LU_CUN: byStem('寅卯巳午巳午申酉亥子'),
  /** 天魁 */
  TIAN_KUI: byStem('丑子亥亥丑子丑午卯卯'),
  /** 天钺 */
  TIAN_YUE: byStem('未申酉酉未申未寅巳巳'),
  /** 天官 */
  TIAN_GUAN: byStem('未辰巳寅卯酉亥酉戌午'),
  /** 天福 */
  TIAN_FUF: byStem('酉申子亥卯寅午巳午巳'),
  /** 天厨 */
  TIAN_CHU: byStem('巳午子巳午申寅午酉亥'),
  /** 流昌 */
  LIU_CHANG: byStem('巳午申酉申酉亥子寅卯'),
  /** 流曲 */
  LIU_QU: byStem('酉申午巳午巳卯寅子亥'),
  JIE_KONG: jieKong,

  /** 火星 起子时 */
  HUO_XING: byBranch('寅卯丑酉寅卯丑酉寅卯丑酉'),
  /** 铃星 起子时 */
  LING_XING: byBranch('戌戌卯戌戌戌卯戌戌戌卯戌'),
  /** 天马 by year */
  TIAN_MA_YEAR: byBranch('寅亥申巳寅亥申巳寅亥申巳'),
  /** 孤辰 */
  GU_CHEN_STAR: byBranch('寅寅巳巳巳申申申亥亥亥寅'),
  /** 寡宿 */
  GUA_XIU_STAR: byBranch('戌戌丑丑丑辰辰辰未未未戌'),
  /** 劫煞 */
  JIE_SHA_STAR: byBranch('巳寅亥申巳寅亥申巳寅亥申'),
  /** 蜚廉 */
  FEI_LIAN_STAR: byBranch('申酉戌巳午未寅卯辰亥子丑'),
  /** 破碎 */
  PO_SUI_STAR: byBranch('巳丑酉巳丑酉巳丑酉巳丑酉'),
  /** 华盖 */
  HUA_GAI: byBranch('辰丑戌未辰丑戌未辰丑戌未'),
  /** 咸池 */
  XIAN_CHI: byBranch('酉午卯子酉午卯子酉午卯子'),
  /** 龙德 */
  LONG_DE: byBranch('未申酉戌亥子丑寅卯辰巳午'),
  /** 月德 */
  YUE_DE: byBranch('巳午未申酉戌亥子丑寅卯辰'),
  /** 龙池 */
  LONG_CHI: byBranch('辰巳午未申酉戌亥子丑寅卯'),
  /** 凤阁 */
  FENG_GE: byBranch('戌酉申未午巳辰卯寅丑子亥'),
  /** 将星 */
  JIANG_QIAN_STAR: byBranch('子酉午卯子酉午卯子酉午卯'),

  /** 天马 by month */
  TIAN_MA_MONTH: byMonth('申巳寅亥申巳寅亥申巳寅亥'),
  /** 解神 */
  JIE_SHEN: byMonth('申申戌戌子子寅寅辰辰午午'),
  /** 天巫 */
  TIAN_WU: byMonth('巳申寅亥巳申寅亥巳申寅亥'),
  /** 天月; 戌 in the tenth month is meant. */
  TIAN_YUEY: byMonth('戌巳辰寅未卯亥未寅戌戌寅'),
  /** 阴煞 */
  YIN_SHA: byMonth('寅子戌申午辰寅子戌申午辰'),

  BOSHI_LIST: boshiList,
  LIUNIAN_LIST: liunianList,
  JIANG_QIAN_STAR_LIST: jiangQianStarList,

  /** 旬空: the yang and the yin branch that the year's run of ten leaves void. */
  fetchXunKongZhiList(tianGan: TianGanRecord, dizhi: DizhiRecord): [DizhiRecord, DizhiRecord] {
    const steps = 11 - TianGanCollection.calTianGanNum(tianGan);
    return [add(dizhi, steps), add(dizhi, steps + 1)];
  },
};
