import type { SentChart, StudyChatMsgRow } from '@vondrel/bridge';
import { genderText } from '../../birth/personInput';
import { clockKey } from '../../birth/sameBirth';
import { natalMarks } from '../../charts/ziwei/natalMarks';
import { isPersonSystem, studySystemOption } from '../studySystem';
import { type CaseCtx, citedName, momentText, studyCaseSystem } from './caseCtx';
import { shortHash } from './plateFollowing';

/** What the facts of a hexagram or a qimen board say about its cast: the time, then 卦 or 局. */
const CAST = /(?<=^(?:起卦时间：|起局时刻：|局：|【[本变]卦】))[^（\n]+/gm;

/**
 * How a chart is stored with the questions about it. Its key is the birth or the cast, because names
 * are not unique and may change.
 */
export function sentChartOf(studied: CaseCtx): SentChart {
  const system = studyCaseSystem(studied);
  const { name, person, chart, liuyaoText, qimenText, qimenMarks } = studied;
  const center = system === 'ziwei' ? chart?.center : undefined;
  // A birthplace only makes another chart if the sun has another hour there.
  const bySun = center?.reasons.includes('按真太阳时')
    ? `真太阳时 ${center.localTimeDate.slice(11, 16)}`
    : '';
  const moment = momentText(studied);
  const cast = (liuyaoText || qimenText || '').match(CAST) ?? [moment];
  const marks = system === 'ziwei' ? chart && natalMarks(chart) : (studied.baziText ?? qimenMarks);
  const about = isPersonSystem(system) ? genderText(studied) : cast.slice(1).join(' → ');
  return {
    cited: citedName(studied),
    key: [system, ...(person ? [clockKey(person), bySun] : cast)].join(' ').trim(),
    ...(marks && { board: shortHash(marks) }),
    label: [`${name} ${moment}`, bySun, about, studySystemOption(system).label]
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
  const { cited, key, board, label } = Object(chart) as Record<keyof SentChart, unknown>;
  const isText = (field: unknown) => typeof field === 'string';
  return (
    isText(cited) && [key, board, label].every((field) => field === undefined || isText(field))
  );
};

function listOf(stored: string | null | undefined): unknown[] {
  try {
    const list: unknown = JSON.parse(stored ?? '');
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

/** Whether it is the same birth or cast, but other rules have changed the board. */
const isRecast = (a: SentChart, b: SentChart): boolean =>
  Boolean(a.key && a.key === b.key && a.board && b.board && a.board !== b.board);

/** A chart that was stored before 1.0.0 is known by its name alone, perhaps with the time. */
function isSameChart(a: SentChart, b: SentChart): boolean {
  if (a.key && b.key) return a.key === b.key && !isRecast(a, b);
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

/** Whether one of the charts is on the present boards, but looked different then. */
export const hasRecast = (charts: readonly SentChart[], present: readonly SentChart[]): boolean =>
  charts.some((chart) => present.some((each) => isRecast(chart, each)));

/** Says it of the charts that looked different then. */
const remarkOn = (chart: SentChart, present: readonly SentChart[]): string =>
  hasRecast([chart], present) ? '（当时的排盘规则不同）' : '';

/**
 * How these messages name a chart beside the present ones. If several have one name, they get their
 * birth or cast, too.
 */
export function namesIn(
  messages: readonly { charts?: readonly SentChart[] }[],
  present: readonly SentChart[],
): (chart: SentChart) => string {
  const all = messages.flatMap(({ charts = [] }) => charts).filter(({ key }) => key);
  const countOf = (textOf: (chart: SentChart) => string) => new Set(all.map(textOf)).size;
  const isClear = countOf(({ cited }) => cited) === countOf(({ cited, key }) => `${cited} ${key}`);
  return (chart) =>
    (isClear ? chart.cited : (chart.label ?? chart.cited)) + remarkOn(chart, present);
}

/** Tells the charts of these messages apart without naming their persons. */
export function numbersIn(
  messages: readonly { charts?: readonly SentChart[] }[],
  present: readonly SentChart[],
): (chart: SentChart) => string {
  const all = chartsOf(messages);
  const numberOf = (chart: SentChart) => all.findIndex((each) => isSameChart(each, chart)) + 1;
  return (chart) => `案例 ${numberOf(chart)}${remarkOn(chart, present)}`;
}

/**
 * Names the charts that a text is about if they are not the present ones, so that nobody takes what
 * it says for the present charts. `isNamed` names them in any case.
 */
export function withCharts(
  text: string,
  about: readonly SentChart[],
  present: readonly SentChart[],
  isNamed = false,
): string {
  if (about.length === 0 || (!isNamed && areSameCharts(about, present))) return text;
  const names = about.map((chart) => (chart.label ?? chart.cited) + remarkOn(chart, present));
  return `（已引用案例：${names.join('、')}）\n${text}`;
}
