/*
 * Turns a tab's moment and stored rules into a board. `qimenChartInput` prepares the input, and
 * `buildChartResultForSource` builds from it and turns failures into a sentence for the user. The
 * two functions at the end reduce that result to the board or its label, so they don't throw for a
 * failed build either.
 */
import { buildQimenChart } from './chart';
import { configToInput, type StoredConfig } from './config';
import { parseAskTime } from './tab';
import type { QimenChart, QimenInput } from './types';
import { parseWangShuaiSetting } from './wangShuai';
import { warn } from './warn';

/** The input from which a board is built. Qimen tabs have these fields. */
export interface QimenChartSource {
  askTime: string | Date;
  config: StoredConfig;
}

export function qimenChartInput(cfg: StoredConfig, askTime: string | Date): QimenInput | undefined {
  // Only texts are checked here. An invalid Date is still an object and passes the next line, so
  // `buildQimenChart` has to reject it.
  const moment = typeof askTime === 'string' ? parseAskTime(askTime) : askTime;
  if (!moment) return undefined;
  const { wangShuaiJson } = cfg;
  // A stored configuration may hold anything here.
  const given = typeof wangShuaiJson === 'string' && wangShuaiJson.trim();
  const wangShuai = given ? parseWangShuaiSetting(given) : undefined;
  return { askTime: moment, ...configToInput(cfg, wangShuai) };
}

export function readableError(e: unknown): string {
  // The log prefix is cut off: "[qimen] abc" becomes "abc". An empty message or a thrown value of
  // another type gives the general sentence.
  const text = e instanceof Error ? e.message : typeof e === 'string' ? e : '';
  return text.replace(/^\[qimen\]/, '').trim() || '排盘失败，请检查起局时刻与取局口径';
}

/** The board, or a sentence for the user that says why there is none. */
export function buildChartResultForSource(src: QimenChartSource): {
  chart: QimenChart | null;
  error: string;
} {
  try {
    const input = qimenChartInput(src.config, src.askTime);
    if (input) return { chart: buildQimenChart(input), error: '' };
    warn('[qimen] 起局时刻非法（%s），无法建盘', src.askTime);
    const error = `排盘失败：起局时刻「${String(src.askTime)}」无法识别（请检查日期与时间）`;
    return { chart: null, error };
  } catch (e) {
    warn('[qimen] 建盘失败（口径快照可能含本期不支持的取值）：', e);
    return { chart: null, error: readableError(e) };
  }
}

export function buildChartForSource(src: QimenChartSource): QimenChart | null {
  return buildChartResultForSource(src).chart;
}

export function juLabelForSource(src: QimenChartSource): string {
  return buildChartForSource(src)?.ju.label ?? '未知局';
}
