/*
 * Finds a name for a case, preferring the question, cut to the longest title allowed.
 */
import type { LiuYaoChart } from '@vondrel/liuyao';
import { LIUYAO_CASE_TITLE_MAX } from '../../../archive/cases/caseInput';
import { headOf } from '../../../lib/cutText';

/** The default name of a case: its question, or the next 测N. */
export async function fallbackName(chart: LiuYaoChart): Promise<string> {
  const question = headOf(chart.question?.trim() ?? '', LIUYAO_CASE_TITLE_MAX);
  if (question) return question;
  // If the list can't be read, it counts as empty and the name is 测1.
  const rows = await desk.liuyao.listCases().catch(() => []);
  return nextDefaultTitle(rows.map(({ title }) => title ?? ''));
}

/**
 * Goes by the highest number and fills no gaps: 测2, 测10 and 求财 give 测11, since other titles count
 * as 0.
 */
export function nextDefaultTitle(titles: readonly string[]): string {
  const numbers = titles.map((title) => Number(/^测(\d+)$/.exec(title.trim())?.[1] ?? 0));
  return `测${Math.max(0, ...numbers) + 1}`;
}
