import { buildChartForSource, type QimenChart, sameQimenConfig } from '@vondrel/qimen';
import type { QimenPlateConfig } from '@vondrel/qimen';
import { buildCell, makeWangShuai } from './cell';

/** All marks of the nine palaces, whether the settings show them or not. */
export function marksOf(chart: QimenChart): string {
  const wangShuai = makeWangShuai(chart, true);
  return chart.palaces
    .map((palace) => {
      const cell = buildCell(chart, palace, palace.gong, wangShuai);
      return [
        cell.shen,
        cell.xing,
        cell.men,
        cell.tianGan,
        cell.diGan,
        cell.anGan,
        palace.jiGong,
        cell.isZhiFu && '符',
        cell.isZhiShi && '使',
        cell.kongSources.toSorted().join(),
        [...new Set(cell.maXing)].toSorted().join(),
        cell.jiXingMark,
        cell.ruMuMark,
        cell.wsStar,
        cell.wsDoor,
        cell.wsGan,
        cell.csTian,
      ]
        .map((mark) => mark || '')
        .join(' ');
    })
    .join('\n');
}

/** Whether both rules give the same board at this time. Many rules only matter at some hours. */
export function isSameBoard(askTime: string, a: QimenPlateConfig, b: QimenPlateConfig): boolean {
  if (a === b || sameQimenConfig(a, b)) return true;
  const [one, other] = [a, b].map((config) => buildChartForSource({ askTime, config }));
  return Boolean(one && other && marksOf(one) === marksOf(other));
}
