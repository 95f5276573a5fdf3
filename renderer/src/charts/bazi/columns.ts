import {
  type DizhiRecord,
  type EightChar,
  HIDDEN_GAN,
  LunarUtil,
  present,
  type TianGanRecord,
  ZhangShengUtil,
} from '@vondrel/engine';
import { wuxingColorVar, wuxingOf } from '../wuxing';

/** One column of the table: a pillar of the birth or of luck. */
export interface BaziColumn {
  key: string;
  header: string;
  /** 主星: the ten god of the stem. */
  tenGod: string;
  gan: string;
  zhi: string;
  ganColor: string;
  zhiColor: string;
  /** 藏干, the main stem first. `hiddenColors` and `zhiTenGods` have the same order. */
  hidden: readonly string[];
  hiddenColors: readonly string[];
  /** 副星: the ten gods of the hidden stems. */
  zhiTenGods: readonly string[];
  /** 星运: the growth stage of the day stem on the branch. */
  xingYun: string;
  /** 自坐: the growth stage of the column's own stem. */
  ziZuo: string;
  xunKong: string;
  naYin: string;
}

/** A pillar of luck: 大运, 流年 and 流月 alike. */
export interface LuckPillar {
  getGan(): TianGanRecord;
  getDizhi(): DizhiRecord;
  getMissing(): string;
}

/** 年柱 月柱 日柱 时柱 */
export function pillarColsOf(ec: EightChar): BaziColumn[] {
  return [
    pillarCol(ec, 'year', '年柱', ec.getYearGanEnum(), ec.getYearZhiEnum()),
    pillarCol(ec, 'month', '月柱', ec.getMonthGanEnum(), ec.getMonthZhiEnum()),
    pillarCol(ec, 'day', '日柱', ec.getDayGanEnum(), ec.getDayZhiEnum()),
    pillarCol(ec, 'time', '时柱', ec.getTimeGanEnum(), ec.getTimeZhiEnum()),
  ];
}

/**
 * 空亡 and 纳音 follow from the pillar that the column shows. The calendar's own methods use the lunar
 * new year and the next day's 子 hour, so around these they describe another pillar.
 */
function pillarCol(
  ec: EightChar,
  key: string,
  header: string,
  gan: TianGanRecord,
  zhi: DizhiRecord,
): BaziColumn {
  const pair = gan.name + zhi.name;
  return {
    key,
    header,
    ...pillarOf(ec, gan, zhi),
    xunKong: LunarUtil.getXunKong(pair),
    naYin: LunarUtil.NA_YIN.get(pair) ?? '',
  };
}

/** A column of luck; without a pillar all its texts are empty. */
export function buildYunCol(ec: EightChar, title: string, luck?: LuckPillar): BaziColumn {
  if (!luck) return { key: title, header: title, ...NO_PILLAR };
  const [gan, zhi] = [luck.getGan(), luck.getDizhi()];
  return {
    key: title,
    header: title,
    ...pillarOf(ec, gan, zhi),
    xunKong: luck.getMissing(),
    naYin: LunarUtil.NA_YIN.get(gan.name + zhi.name) ?? '—',
  };
}

type Pillar = Omit<BaziColumn, 'key' | 'header' | 'xunKong' | 'naYin'>;

/** The relations of a stem and a branch to the day stem. */
function pillarOf(ec: EightChar, gan: TianGanRecord, zhi: DizhiRecord): Pillar {
  const router = ec.getTenGodRouter();
  const hidden = (HIDDEN_GAN.get(zhi) ?? []).map((stem) => stem.name);
  return {
    tenGod: present(router.getGanTenGod(gan)).name(),
    gan: gan.name,
    zhi: zhi.name,
    ganColor: colorOf(gan.name),
    zhiColor: colorOf(zhi.name),
    hidden,
    hiddenColors: hidden.map(colorOf),
    zhiTenGods: router.getHiddenGanTenGod(zhi).map((god) => god.name()),
    xingYun: growthStage(ec.getDayGanEnum(), zhi),
    ziZuo: growthStage(gan, zhi),
  };
}

/** The colour of a stem or branch by its element. */
export const colorOf = (ganOrZhi: string): string => wuxingColorVar(wuxingOf(ganOrZhi));

const growthStage = (gan: TianGanRecord, zhi: DizhiRecord): string =>
  present(ZhangShengUtil.fetchZhangSheng(gan, zhi)).desc();

const NO_PILLAR: Omit<BaziColumn, 'key' | 'header'> = {
  tenGod: '',
  gan: '',
  zhi: '',
  ganColor: 'var(--text-3)',
  zhiColor: 'var(--text-3)',
  hidden: [],
  hiddenColors: [],
  zhiTenGods: [],
  xingYun: '',
  ziZuo: '',
  xunKong: '',
  naYin: '',
};
