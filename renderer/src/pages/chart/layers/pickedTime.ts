import type { ChartData } from '../../../charts/ziwei/types';
import {
  LIURI,
  liuriGanZhiList,
  LIUSHI,
  liushiGanZhiList,
  LIUYUE,
  liuyueGanZhiList,
  yearGanZhi,
} from './ganZhi';

/**
 * The time layer of the board with those above it, such as 大限 26-35岁 夫妻 丁酉，流年 2032 壬子.
 * Empty for the natal chart.
 */
export function pickedTimeText({ daxian, layer }: Pick<ChartData, 'daxian' | 'layer'>): string {
  const { daxianIdx, liunianYear: year, liuyue: month, liuri: day, liushi: hour } = layer;
  const decade = daxianIdx === null ? undefined : daxian[daxianIdx];
  const named = (title: string, names: readonly string[], ganZhi: string[], value: number | null) =>
    value !== null && `${title} ${names[value - 1]} ${ganZhi[value - 1]}`;
  return [
    daxianIdx === -1 && '童限（起限前）',
    decade && `大限 ${decade.age}岁 ${decade.name} ${decade.ganzhi}`,
    year !== null && `流年 ${year} ${yearGanZhi(year)}`,
    named('流月', LIUYUE, liuyueGanZhiList(year), month),
    named('流日', LIURI, liuriGanZhiList(year, month), day),
    named('流时', LIUSHI, liushiGanZhiList(year, month, day), hour),
  ]
    .filter(Boolean)
    .join('，');
}
