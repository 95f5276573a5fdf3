import { GONG_INFO, type QimenChart, type QimenPalace } from '@vondrel/qimen';
import { qimenGongCoord } from './grid';

/** 中宫寄宫: with which palace the centre lodges. */

const lodgingOf = (chart: QimenChart) => chart.applied?.centerGong ?? 'kun2';
const isFlying = (chart: QimenChart) => chart.dish === 'FEIPAN';
const isYin = (chart: QimenChart) => chart.ju?.dun === 'yin';

/** The text under the stems of the centre. */
export function jiTipOf(chart: QimenChart, center: Partial<QimenPalace> | undefined): string {
  if (isFlying(chart)) return '飞盘不寄宫 · 天盘干随值符飞宫';
  const from = GONG_INFO[center?.jiGong ?? 0];
  return `${from ? `天盘干寄自${from.gua}宫` : '天盘干随寄宫'} · ${lodgingText(chart)}`;
}

function lodgingText(chart: QimenChart): string {
  switch (lodgingOf(chart)) {
    case 'gen8':
      return '寄艮宫';
    case 'yin_yang':
      return isYin(chart) ? '阴遁寄艮宫' : '阳遁寄坤宫';
    case 'none':
      return '中宫不寄（值符仍寄坤宫）';
    default:
      return '寄坤宫';
  }
}

interface JiLine {
  x1: number;
  y1: number;
  x2: number;
  y2: number;
}

/** From the middle of the palace where the centre lodges to that of the centre, in cells. */
export function jiLineOf(chart: QimenChart, on: boolean): JiLine | undefined {
  const lodging = lodgingOf(chart);
  if (!on || isFlying(chart) || lodging === 'none') return undefined;
  const toGen = lodging === 'gen8' || (lodging === 'yin_yang' && isYin(chart));
  const from = qimenGongCoord(toGen ? 8 : 2);
  return from && { x1: from.col - 0.5, y1: from.row - 0.5, x2: 1.5, y2: 1.5 };
}
