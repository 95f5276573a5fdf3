import { isPair, LIU_CHONG, LIU_HE, LunarUtil, ZhangShengUtil } from '@vondrel/engine';
import {
  BA_GUA,
  DI_ZHI,
  DIZHI_WUXING,
  GUA_64,
  type GuaRecord,
  KE_WO,
  SHENG_WO,
  WO_KE,
  WO_SHENG,
} from './tables';
import type { FuShen } from './types';

/** As in the calendar, but with 砂中金 in place of 沙中金: saved charts contain this spelling. */
export const NA_YIN: ReadonlyMap<string, string> = new Map(
  [...LunarUtil.NA_YIN].map(([ganZhi, name]) => [ganZhi, name.replace('沙中金', '砂中金')]),
);

export function naYinOf(ganZhi: string): string {
  return NA_YIN.get(ganZhi) ?? '';
}

export interface GanZhiInfo {
  tiangan: string;
  dizhi: string;
  wuxing: string;
  naYin: string;
}

export function ganZhiInfo(ganZhi: string): GanZhiInfo {
  const dizhi = ganZhi.at(-1) ?? '';
  return {
    tiangan: ganZhi.at(0) ?? '',
    dizhi,
    wuxing: DIZHI_WUXING[dizhi] ?? '',
    naYin: naYinOf(ganZhi),
  };
}

/** 纳甲: the stem-branch of a line, 1 to 6 from the bottom. */
export function yaoGanZhiOf(gua: GuaRecord, pos: number): string {
  const found =
    pos <= 3 ? BA_GUA[gua.lower]?.naJiaInner[pos - 1] : BA_GUA[gua.upper]?.naJiaOuter[pos - 4];
  return found ?? '';
}

export const LIU_QIN = ['父母', '兄弟', '子孙', '妻财', '官鬼'];

export function calcLiuQin(gongWuxing: string, yaoWuxing: string): string {
  if (!gongWuxing || !yaoWuxing) return '';
  if (yaoWuxing === gongWuxing) return '兄弟';
  if (yaoWuxing === SHENG_WO[gongWuxing]) return '父母';
  if (yaoWuxing === WO_SHENG[gongWuxing]) return '子孙';
  if (yaoWuxing === KE_WO[gongWuxing]) return '官鬼';
  return yaoWuxing === WO_KE[gongWuxing] ? '妻财' : '';
}

export function liuQinListOf(gua: GuaRecord): string[] {
  return [1, 2, 3, 4, 5, 6].map((pos) =>
    calcLiuQin(gua.gongWuxing, ganZhiInfo(yaoGanZhiOf(gua, pos)).wuxing),
  );
}

export function benGongGuaOf(gua: GuaRecord): GuaRecord | undefined {
  return GUA_64.find((other) => other.gong === gua.gong && other.gongSeq === 0);
}

/** 伏神: 六亲 that the hexagram lacks hide under the line that has them in the pure hexagram. */
export function findFuShen(benGua: GuaRecord): (FuShen & { pos: number })[] {
  const present = liuQinListOf(benGua);
  const missing = LIU_QIN.filter((liuQin) => !present.includes(liuQin));
  const pure = benGongGuaOf(benGua);
  if (!pure) return [];
  const pureRelatives = liuQinListOf(pure);
  return missing.flatMap((liuQin) => {
    const pos = pureRelatives.indexOf(liuQin) + 1;
    if (pos === 0) return [];
    const ganZhi = yaoGanZhiOf(pure, pos);
    const { dizhi, wuxing } = ganZhiInfo(ganZhi);
    return [{ pos, liuQin, ganZhi, dizhi, wuxing }];
  });
}

export function calcHeChong(gua: GuaRecord): string {
  const branches = [1, 2, 3, 4, 5, 6].map((pos) => ganZhiInfo(yaoGanZhiOf(gua, pos)).dizhi);
  const allPaired = (pairs: readonly string[]): boolean =>
    [0, 1, 2].every((i) => isPair(pairs, branches[i] ?? '', branches[i + 3] ?? ''));
  if (allPaired(LIU_HE)) return '六合';
  return allPaired(LIU_CHONG) ? '六冲' : '';
}

export const LIU_SHEN = ['青龙', '朱雀', '勾陈', '螣蛇', '白虎', '玄武'];

const START_BY_DAY_GAN: Readonly<Record<string, number>> = {
  甲: 0,
  乙: 0,
  丙: 1,
  丁: 1,
  戊: 2,
  己: 3,
  庚: 4,
  辛: 4,
  壬: 5,
  癸: 5,
};

/** 六神 of lines 1 to 6. */
export function calcLiuShen(dayGan: string): string[] {
  const start = START_BY_DAY_GAN[dayGan] ?? 0;
  return LIU_SHEN.map((_, i) => LIU_SHEN[(start + i) % 6] ?? '');
}

export function calcWangShuai(monthWuxing: string, yaoWuxing: string): string {
  if (!monthWuxing || !yaoWuxing) return '';
  if (yaoWuxing === monthWuxing) return '旺';
  if (yaoWuxing === WO_SHENG[monthWuxing]) return '相';
  if (yaoWuxing === SHENG_WO[monthWuxing]) return '休';
  if (yaoWuxing === KE_WO[monthWuxing]) return '囚';
  return yaoWuxing === WO_KE[monthWuxing] ? '死' : '';
}

/** 卦身: count from 子 (yang world line) or 午 (yin) on line 1 up to the world line. */
export function calcGuaShenZhi(shiPos: number, shiYin: boolean): string {
  return DI_ZHI[((shiYin ? 6 : 0) + Math.max(1, shiPos) - 1) % 12] ?? '';
}

const CHANG_SHENG: ReadonlyMap<string, string> = new Map(
  [...ZhangShengUtil.ZHANG_SHENG_STAR_MAP].map(([gan, zhi]) => [gan.name, zhi.name]),
);

/**
 * 世身: the branch on which the stem of the world line has its 长生. That it is no line is meant
 * (docs/rules-of-the-craft.md).
 */
export function calcShiShenZhi(shiGan: string): string {
  return CHANG_SHENG.get(shiGan) ?? '';
}
