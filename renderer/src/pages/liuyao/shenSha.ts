import {
  calcGuaShenZhi,
  calcShiShenZhi,
  type LiuYaoChart,
  SHEN_SHA_GROUPS,
  type ShenShaItem,
} from '@vondrel/liuyao';

/** Shown for a star whose branch is on none of the six lines. */
export const ABSENT = '无';

/** All 神煞 of a hexagram. Before 1.0.0, charts were stored without 世身 and 卦身. */
export function shenShaAll(chart: LiuYaoChart): ShenShaItem[] {
  const stored = SHEN_SHA_GROUPS.flatMap((group) => chart.shenSha?.[group] ?? []);
  return chart.shenSha?.卦体系?.length > 0 ? stored : [...stored, ...bodyStars(chart)];
}

function bodyStars({ yaoList }: LiuYaoChart): ShenShaItem[] {
  const shi = yaoList.find(({ isShi }) => isShi);
  if (!shi) return [];
  const present = (zhi: string) => (yaoList.some(({ dizhi }) => dizhi === zhi) ? zhi : ABSENT);
  return [
    { name: '世身', value: present(calcShiShenZhi(shi.tiangan)) },
    { name: '卦身', value: present(calcGuaShenZhi(shi.pos, shi.yin)) },
  ];
}
