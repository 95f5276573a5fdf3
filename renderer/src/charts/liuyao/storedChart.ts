import type { LiuYaoChart } from '@vondrel/liuyao';
import { parseAskTime } from '@vondrel/qimen';

/**
 * The hexagram of a saved case. One without its hexagram, its time or its six lines cannot be drawn,
 * and as an open tab it would stop the page at every start. What older versions did not store yet is
 * made good where it is shown.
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
