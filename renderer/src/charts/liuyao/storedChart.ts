import type { LiuYaoChart } from '@vondrel/liuyao';
import { parseAskTime } from '@vondrel/qimen';

/**
 * Reads the hexagram of a saved case. Throws if its name, its time or one of the six lines is
 * missing: such a chart cannot be drawn, and as an open tab it would break the page at every start.
 * Other fields that were not stored before 1.0.0 are filled in where they are shown.
 */
export function readStoredChart(json: string): LiuYaoChart {
  const chart = parsed(json);
  const isWhole =
    typeof chart?.benGua?.name === 'string' &&
    chart.benGua.name !== '' &&
    Boolean(parseAskTime(String(chart.timeInfo?.solar))) &&
    Array.isArray(chart.yaoList) &&
    chart.yaoList.length === 6 &&
    chart.yaoList.every((yao) => typeof yao?.pos === 'number');
  if (!isWhole) throw new Error('这个案例保存的卦象不完整，无法显示');
  return chart as LiuYaoChart;
}

function parsed(json: string): Partial<LiuYaoChart> | null {
  try {
    return JSON.parse(json) as Partial<LiuYaoChart> | null;
  } catch {
    return null;
  }
}
