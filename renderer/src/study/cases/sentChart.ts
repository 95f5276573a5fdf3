import type { SentChart, StudyChatMsgRow } from '@vondrel/bridge';
import { birthKey } from '../../birth/sameBirth';
import { isPersonSystem, studySystemOption } from '../studySystem';
import { type CaseCtx, citedName, genderText, momentText, studyCaseSystem } from './caseCtx';

/** What the facts of a hexagram or a qimen board say about its cast: the time, then 卦 or 局. */
const CAST = /(?<=^(?:起卦时间：|起局时刻：|局：|【[本变]卦】))[^（\n]+/gm;

/** How a chart is stored with the questions about it. */
export function sentChartOf(studied: CaseCtx): SentChart {
  const system = studyCaseSystem(studied);
  const { name, person, liuyaoText, qimenText } = studied;
  const moment = momentText(studied);
  const cast = (liuyaoText || qimenText || '').match(CAST) ?? [moment];
  const about = isPersonSystem(system) ? genderText(studied) : cast.slice(1).join(' → ');
  return {
    cited: citedName(studied),
    key: [system, ...(person ? [birthKey(person)] : cast)].join(' '),
    label: [`${name} ${moment}`, about, studySystemOption(system).label]
      .filter(Boolean)
      .join(' · '),
  };
}

/** The charts of a stored question; undefined if none are stored with it. */
export function storedCharts(
  row: Pick<StudyChatMsgRow, 'charts' | 'caseNames'>,
): readonly SentChart[] | undefined {
  const charts = listOf(row.charts);
  const known = charts.length > 0 ? charts : listOf(row.caseNames).map((cited) => ({ cited }));
  const named = known.filter(isSentChart);
  return named.length > 0 ? named : undefined;
}

/** The archive may come from somebody else. */
const isSentChart = (chart: unknown): chart is SentChart => {
  const { cited, key, label } = Object(chart) as Record<keyof SentChart, unknown>;
  const isText = (field: unknown) => typeof field === 'string';
  return isText(cited) && [key, label].every((field) => field === undefined || isText(field));
};

function listOf(stored: string | null | undefined): unknown[] {
  try {
    const list: unknown = JSON.parse(stored ?? '');
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

/** A chart that an older version has stored is known by its name alone, perhaps with the time. */
function isSameChart(a: SentChart, b: SentChart): boolean {
  if (a.key && b.key) return a.key === b.key;
  const isNamed = (one: SentChart, other: SentChart) => one.label?.startsWith(`${other.cited} · `);
  return a.cited === b.cited || Boolean(isNamed(a, b) || isNamed(b, a));
}

export const areSameCharts = (a: readonly SentChart[], b: readonly SentChart[]): boolean =>
  a.length === b.length && a.every((chart) => b.some((each) => isSameChart(each, chart)));

/** All charts that these messages speak of, each one once. */
export const chartsOf = (
  messages: readonly { charts?: readonly SentChart[] }[],
): readonly SentChart[] =>
  messages
    .flatMap(({ charts = [] }) => charts)
    .filter((chart, i, all) => all.findIndex((each) => isSameChart(each, chart)) === i);

/**
 * Names the charts that a text is about if they are not the present ones, so that nobody takes what
 * it says for the present charts.
 */
export function withCharts(
  text: string,
  about: readonly SentChart[],
  present: readonly SentChart[],
): string {
  if (about.length === 0 || areSameCharts(about, present)) return text;
  return `（已引用案例：${about.map(({ label, cited }) => label ?? cited).join('、')}）\n${text}`;
}
