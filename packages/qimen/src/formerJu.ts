import type { QimenChart } from './types';

/**
 * If a case was saved with another bureau than the same rules give today, adds the old one to the
 * board's note. This happens with 置闰法, which used to repeat no yuan. `savedJson` is the board of
 * the case.
 */
export function withFormerJu(chart: QimenChart, savedJson: string | null | undefined): QimenChart {
  const saved = parsed(savedJson);
  const { ju, timeInfo } = chart;
  if (saved?.ju?.method !== ju.method || saved.timeInfo?.solar !== timeInfo.solar) return chart;
  const former = saved.ju.former ?? saved.ju.label;
  if (!former || former === ju.label || ju.former) return chart;
  return { ...chart, ju: { ...ju, former, note: `${ju.note ?? ''}此案例原存为「${former}」。` } };
}

function parsed(json: string | null | undefined): Partial<QimenChart> | null {
  try {
    return JSON.parse(json ?? '') as Partial<QimenChart> | null;
  } catch {
    return null;
  }
}
