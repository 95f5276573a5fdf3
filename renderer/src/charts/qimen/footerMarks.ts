/*
 * Picks the horse stars and the void branches to print in the footer of a board. An entry appears
 * only when the board has a value for it and the tab's rules ask for it; without such rules the
 * result is empty.
 */
import type { KongToken, MaStarToken, QimenChart, QimenPlateConfig } from '@vondrel/qimen';

/** The character that marks the 旬空 of each pillar. */
export const KONG_ZHU_CHAR: Readonly<Record<KongToken, string>> = {
  year: '年',
  month: '月',
  day: '日',
  hour: '时',
};

const MA_LABEL = [
  ['yi', 'yiMa', '驿马'],
  ['tian', 'tianMa', '天马'],
  ['ding', 'dingMa', '丁马'],
  ['year', 'yearMa', '年马'],
  ['day', 'dayMa', '日马'],
] as const satisfies readonly (readonly [MaStarToken, keyof QimenChart['maXing'], string])[];

export interface FooterMarks {
  /** 驿马申 · 天马寅 */
  maText: string;
  kongByPillar: readonly { key: KongToken; label: string; text: string }[];
}

/** The horses and voids that the tab's own rules ask for. */
export function footerMarksOf(
  chart: QimenChart,
  { maStars, kongWang }: Partial<QimenPlateConfig>,
): FooterMarks {
  const horses = MA_LABEL.flatMap(([token, field, label]) => {
    const zhi = chart.maXing?.[field];
    return zhi && maStars?.includes(token) ? [label + zhi] : [];
  });
  // String keys keep the order in which they were written, so the pillars run from year to hour.
  const pillars = Object.keys(KONG_ZHU_CHAR) as KongToken[];
  return {
    maText: horses.join(' · '),
    kongByPillar: pillars.flatMap((key) => {
      // The void branches of a pillar are joined without a separator; a pillar without any gives
      // an empty text and is dropped below.
      const text = chart.xunKong?.[key]?.join('') ?? '';
      return text && kongWang?.includes(key) ? [{ key, label: KONG_ZHU_CHAR[key], text }] : [];
    }),
  };
}
