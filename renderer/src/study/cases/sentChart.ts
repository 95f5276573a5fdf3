import type { SentChart, StudyChatMsgRow } from '@vondrel/bridge';
import { genderText } from '../../birth/personInput';
import { clockKey } from '../../birth/sameBirth';
import { natalMarks } from '../../charts/ziwei/natalMarks';
import { isPersonSystem, studySystemOption } from '../studySystem';
import { birthInKey } from './birthInKey';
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
  const { uid, name, person, chart, liuyaoText, qimenText, qimenMarks } = studied;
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
    ...(uid && { uid }),
  };
}

/** The same for a chart of a report, with the `board` that the report has described. */
export function reportedChartOf(studied: CaseCtx): SentChart {
  const { board: _, ...chart } = sentChartOf(studied);
  return { ...chart, ...(studied.reported && { board: studied.reported }) };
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
  const { cited, key, board, label, uid } = Object(chart) as Record<keyof SentChart, unknown>;
  const isText = (field: unknown) => typeof field === 'string';
  return (
    isText(cited) && [key, board, label, uid].every((field) => field === undefined || isText(field))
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

interface Message {
  charts?: readonly SentChart[];
}

/** All charts that these messages speak of, each one once. */
export const chartsOf = (messages: readonly Message[]): readonly SentChart[] =>
  messages
    .flatMap(({ charts = [] }) => charts)
    .filter((chart, i, all) => all.findIndex((each) => isSameChart(each, chart)) === i);

/** Whether one of the charts is on these boards, but looked different then. */
export const hasRecast = (charts: readonly SentChart[], boards: readonly SentChart[]): boolean =>
  charts.some((chart) => boards.some((board) => isRecast(chart, board)));

/** Says it of the charts that looked different then. */
const remarkOn = (chart: SentChart, present: readonly SentChart[]): string =>
  hasRecast([chart], present) ? '（当时的排盘规则不同）' : '';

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

/*
 * The rest is for readers, who see boards beside a text. The AI sees none, so it is told of every other
 * birth.
 */

const systemOf = ({ key = '' }: SentChart): string => key.slice(0, key.indexOf(' '));

/** The name without the time that unsaved charts, stepped hours and casts have behind it. */
const nameOf = ({ cited }: SentChart): string =>
  cited.replace(/ (?:农历)?\d{4}-闰?\d\d-\d\d(?: \d\d:\d\d)?$/, '');

/** The names of persons, which stay as they were typed, also in traditional characters. */
export const personsOf = (charts: readonly SentChart[]): string[] =>
  charts.filter(({ key }) => !key || birthInKey(key)).map(nameOf);

/** Whether both seem to be of one client or case: by the name, or by the uid if it was corrected. */
const haveOneOwner = (a: SentChart, b: SentChart): boolean =>
  nameOf(a) === nameOf(b) || Boolean(a.uid && a.uid === b.uid);

/** Tells two clients of one name apart if both are saved. */
export const haveTwoUids = (a: { uid?: string }, b: { uid?: string }): boolean =>
  Boolean(a.uid && b.uid) && a.uid !== b.uid;

/** Twins may have one chart. Unsaved charts have no uid, and get another name when they are saved. */
const areTwoClients = (a: SentChart, b: SentChart): boolean =>
  Boolean(a.uid && b.uid) && !haveOneOwner(a, b);

/** Whether both charts are of one system and one client or case, whatever the birth or the cast. */
export const areNamesakes = (a: SentChart, b: SentChart): boolean =>
  systemOf(a) === systemOf(b) && haveOneOwner(a, b);

/** Whether this board shows what a text says about the chart. */
export function isOn(board: SentChart, chart: SentChart): boolean {
  // Without its key nobody knows which chart it was.
  if (!chart.key || !board.key) return true;
  if (areTwoClients(board, chart)) return false;
  if (isSameChart(chart, board)) return true;
  const [birth, shown] = [birthInKey(chart.key), birthInKey(board.key)];
  const haveOneBoard = Boolean(chart.board) && chart.board === board.board;
  // A 局 stays the same for a double hour.
  if (!birth && !shown) return haveOneBoard && areNamesakes(chart, board);
  if (!birth || !shown || birth.gender !== shown.gender) return false;
  const apart = Math.abs(birth.minute - shown.minute);
  // A person's 紫微 and 八字 have one birth.
  if (birth.system !== shown.system)
    return apart === 0 || (birth.system === 'ziwei' && birth.hourByClock === shown.hourByClock);
  // The minute moves the 起运 of 八字, while a 紫微 board stays the same for a double hour.
  if (birth.system === 'bazi' && apart > 0) return false;
  // All stars may stand in the same places again twelve days later.
  return chart.board && board.board ? haveOneBoard && apart < 120 : birth.hour === shown.hour;
}

const lookAlike = (a: SentChart, b: SentChart): boolean =>
  isSameChart(a, b) || Boolean(a.key && b.key && systemOf(a) === systemOf(b) && isOn(a, b));

/**
 * The same as `chartsOf`, but charts that look the same to a reader count as one. Those that are known
 * by their name alone come last, or they would stand for every birth of that name.
 */
export function shownChartsOf(messages: readonly Message[]): readonly SentChart[] {
  const charts = messages.flatMap((message) => message.charts ?? []);
  const sorted = charts.toSorted((a, b) => Number(!a.key) - Number(!b.key));
  return chartsOf([{ charts: sorted }]).reduce<SentChart[]>(
    (all, chart) => (all.some((each) => lookAlike(each, chart)) ? all : [...all, chart]),
    [],
  );
}

/** Whether one of these boards is of the same client or case, but none shows the chart. */
export const isOtherBeside = (chart: SentChart, boards: readonly SentChart[]): boolean =>
  boards.some((board) => haveOneOwner(board, chart)) &&
  !boards.some((board) => isOn(board, chart) || isRecast(board, chart));

function remarkBeside(chart: SentChart, boards: readonly SentChart[]): string {
  if (!isOtherBeside(chart, boards)) return remarkOn(chart, boards);
  const isOfOne = (board: SentChart) => haveOneOwner(board, chart) && !haveTwoUids(board, chart);
  return boards.some(isOfOne) ? '（当时的盘不同）' : '';
}

/**
 * How these messages name a chart beside the boards that the reader sees. It gets its birth or cast,
 * too, if its name stands for several.
 */
export function namesIn(
  messages: readonly Message[],
  boards: readonly SentChart[],
): (chart: SentChart) => string {
  const all = shownChartsOf(messages).filter(({ key }) => key);
  const isClear = all.every(({ cited, key }) =>
    all.every((each) => each.cited !== cited || each.key === key),
  );
  return (chart) => {
    const { cited, label = cited } = chart;
    const name = isClear && !isOtherBeside(chart, boards) ? cited : label;
    return name + remarkBeside(chart, boards);
  };
}

/** Tells the charts of these messages apart without naming their persons. */
export function numbersIn(
  messages: readonly Message[],
  boards: readonly SentChart[],
): (chart: SentChart) => string {
  const all = shownChartsOf(messages);
  const numberOf = (chart: SentChart) => all.findIndex((each) => lookAlike(each, chart)) + 1;
  return (chart) => `案例 ${numberOf(chart)}${remarkBeside(chart, boards)}`;
}
