/*
 * Derives the ten gods, the relation of a stem or branch to the day stem, from the five elements
 * and polarity. A branch has no relation of its own: it is first resolved to its hidden stems, and
 * each of these is then judged like an ordinary stem. The records are shared constants, so they
 * can be compared by identity.
 */
import { DizhiCollection, type DizhiRecord } from '../core/dizhi';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import { NumberUtil, ObjectUtil, type OrEmpty, present } from '../core/utils';
import { XIANG_KE, XIANG_SHENG } from '../core/wuxing';
import { LunarUtil } from './lunarUtil';

/** 十神 */
export interface TenGodRecord {
  readonly code: string;
  name(): string;
  alias(): string;
}

const god = (code: string, name: string, alias: string): TenGodRecord => ({
  code,
  name: () => name,
  alias: () => alias,
});

const ZHENG_YIN = god('ZHENG_YIN', '正印', '印');
const PIAN_YIN = god('PIAN_YIN', '偏印', '印');
const BI_JIAN = god('BI_JIAN', '比肩', '比');
const JIE_CAI = god('JIE_CAI', '劫财', '劫');
const SHI_SHEN = god('SHI_SHEN', '食神', '食');
const SHANG_GUAN = god('SHANG_GUAN', '伤官', '伤');
const ZHENG_GUAN = god('ZHENG_GUAN', '正官', '官');
const QI_SHA = god('QI_SHA', '七杀', '杀');
const ZHENG_CAI = god('ZHENG_CAI', '正财', '财');
const PIAN_CAI = god('PIAN_CAI', '偏财', '才');
/**
 * No comparison of stems yields this one; it is only listed in TEN_GODS.
 */
const YUAN_NAN = god('YUAN_NAN', '元男', '元');

export const TEN_GODS: readonly TenGodRecord[] = [
  ZHENG_YIN,
  PIAN_YIN,
  BI_JIAN,
  JIE_CAI,
  SHI_SHEN,
  SHANG_GUAN,
  ZHENG_GUAN,
  QI_SHA,
  ZHENG_CAI,
  PIAN_CAI,
  YUAN_NAN,
];

/** 地支藏干, the main stem (本气) first. */
export const HIDDEN_GAN: ReadonlyMap<DizhiRecord, readonly TianGanRecord[]> = new Map(
  [...LunarUtil.ZHI_HIDE_GAN].map(([branch, stems]) => [
    present(DizhiCollection.fetchDizhiByName(branch)),
    stems.map((stem) => present(TianGanCollection.fetchTianGanByName(stem))),
  ]),
);

/** The ten gods as seen from one day stem (日主). */
export class TenGodRouter {
  constructor(readonly dayGan: TianGanRecord) {}

  getGanTenGod(gan: OrEmpty<TianGanRecord>): OrEmpty<TenGodRecord> {
    if (ObjectUtil.isNull(gan)) return {};
    const own = this.dayGan.wuxing;
    const other = gan.wuxing;
    // Only equal parity matters, so it makes no difference whether the indexes start at 0 or 1.
    const isSamePolarity = NumberUtil.isOdd(this.dayGan.index) === NumberUtil.isOdd(gan.index);
    if (own === other) return isSamePolarity ? BI_JIAN : JIE_CAI;
    if (XIANG_SHENG.get(own) === other) return isSamePolarity ? SHI_SHEN : SHANG_GUAN;
    if (XIANG_SHENG.get(other) === own) return isSamePolarity ? PIAN_YIN : ZHENG_YIN;
    if (XIANG_KE.get(own) === other) return isSamePolarity ? PIAN_CAI : ZHENG_CAI;
    // The four tests above leave only the case where the other element overcomes the day's: for 甲,
    // 庚 is 七杀 and 辛 is 正官.
    return isSamePolarity ? QI_SHA : ZHENG_GUAN;
  }

  getDiZhiTenGod(dizhi: DizhiRecord): TenGodRecord {
    // Relies on the main stem standing first in the table; reordering a branch's stems would
    // change its god.
    return present(this.getHiddenGanTenGod(dizhi)[0]);
  }

  getHiddenGan(dizhi: DizhiRecord): OrEmpty<readonly TianGanRecord[]> {
    return ObjectUtil.getValueFromMap(HIDDEN_GAN, dizhi);
  }

  getHiddenGanTenGod(dizhi: DizhiRecord): TenGodRecord[] {
    // The map is keyed by record identity, so a copied branch record finds no stems and gives an
    // empty list.
    return (HIDDEN_GAN.get(dizhi) ?? []).map((gan) => present(this.getGanTenGod(gan)));
  }

  getHiddenGenTenGodNams(dizhiName: string): string[] {
    const dizhi = present(DizhiCollection.fetchDizhiByName(dizhiName));
    // Keeps the order of the hidden stems: for day stem 甲, 丑 holds 己, 癸, 辛 and gives 正财, 正印, 正官.
    return this.getHiddenGanTenGod(dizhi).map((tenGod) => tenGod.name());
  }
}
