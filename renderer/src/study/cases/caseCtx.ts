import type { LiuYaoChart } from '@vondrel/liuyao';
import { sameBirth } from '../../birth/sameBirth';
import { hasOwnHour } from '../../birth/storedBirth';
import type { PersonInput } from '../../birth/types';
import type { LuckMonth } from '../../charts/bazi/luck';
import type { ChartData } from '../../charts/ziwei/types';
import { normalizeStudySystem, type StudySystem } from '../studySystem';

/** A case that the user can ask about: a person's chart, a hexagram or a qimen board. */
export interface CaseCtx {
  /** The uid of the person or the case; missing if it is not saved. */
  uid?: string;
  name: string;
  /** Only says something about a person. Hexagrams and qimen boards are stored as "male". */
  gender: 'male' | 'female';
  /**
   * YYYY-MM-DD HH:MM of the birth, or when the question was asked. Only the date if the hour is
   * unknown; may be empty.
   */
  bornDate: string;
  system?: StudySystem;
  chart?: ChartData | null;
  /** The 大限, 流年 … that the user has picked on the board. Missing or empty if there are none. */
  pickedTime?: string;
  /** The 流月 that the user has picked on a 八字 board. */
  luck?: LuckMonth;
  /** The user has hidden the person in the middle of the board. */
  isHidden?: boolean;
  person?: PersonInput;
  /** The hour or day was stepped, so this isn't the birth that the archive has. */
  isStepped?: boolean;
  /** The data that is sent for a 八字 chart, and its pillars as text. */
  baziFacts?: object;
  baziText?: string;
  liuyaoText?: string;
  liuyaoChart?: LiuYaoChart;
  qimenText?: string;
  /** What `marksOf` gives for the qimen board. A case that was restored from a conversation has none. */
  qimenMarks?: string;
  /** The `board` of this chart when the report about it was made; see `SentChart`. */
  reported?: string;
}

/** The maximum number of cases in one conversation. */
export const MAX_CASES = 3;

/**
 * The system of a case. A hexagram or a qimen board is recognised by its text, because the user may
 * have chosen another `system`.
 */
export function studyCaseSystem({ qimenText, liuyaoText, system }: CaseCtx): StudySystem {
  if (qimenText) return 'qimen';
  return liuyaoText ? 'liuyao' : normalizeStudySystem(system);
}

/** Tells whether the case has a chart that can be sent. */
export function caseHasChart(studied: CaseCtx | null | undefined): boolean {
  if (!studied) return false;
  if (studied.liuyaoText || studied.qimenText) return true;
  return Boolean(
    normalizeStudySystem(studied.system) === 'bazi' ? studied.baziFacts : studied.chart,
  );
}

/** Identifies a case within one conversation; unsaved ones are identified by name. */
export const caseIdOf = ({ uid, name, isStepped, bornDate }: CaseCtx): string =>
  (uid || name) + (isStepped ? ` ${bornDate}` : '');

/**
 * Tells whether both cases have the same person and birth, or the same cast. The style of the chart
 * doesn't matter.
 */
export function isSameCase(a: CaseCtx | null | undefined, b: CaseCtx | null | undefined): boolean {
  if (!a || !b || studyCaseSystem(a) !== studyCaseSystem(b)) return false;
  if (a.person && b.person) {
    const isSamePerson = a.uid && b.uid ? a.uid === b.uid : a.name === b.name;
    return isSamePerson && sameBirth(a.person, b.person);
  }
  const facts = a.qimenText || a.liuyaoText;
  return Boolean(facts) && facts === (b.qimenText || b.liuyaoText);
}

/**
 * The cases that are sent with a question. Several are sent only if the first one is a Zi Wei
 * chart.
 */
export function studySentCases(cases: readonly CaseCtx[]): readonly CaseCtx[] {
  const [main] = cases;
  if (!main || !caseHasChart(main)) return [];
  if (studyCaseSystem(main) !== 'ziwei') return [main];
  return cases
    .filter((each) => caseHasChart(each) && studyCaseSystem(each) === 'ziwei')
    .slice(0, MAX_CASES);
}

/** The day as it was entered. Lunar dates are marked: 农历1990-闰05-03. */
export function dayText({ bornDate, person }: Pick<CaseCtx, 'bornDate' | 'person'>): string {
  const day = bornDate.slice(0, 10);
  if (!day || person?.dateType !== 'lunar') return day;
  return `农历${person.isLeap ? day.replace('-', '-闰') : day}`;
}

/** Day and time of a birth or of a question. Only the day if the hour is unknown. */
export const momentText = (cited: Pick<CaseCtx, 'bornDate' | 'person'>): string => {
  const { person, bornDate } = cited;
  return dayText(cited) + (person && !hasOwnHour(person) ? '' : bornDate.slice(10, 16));
};

/** The same, but only the day if it is the stored birth of a person in the archive. */
export const shortMomentText = (studied: CaseCtx): string =>
  studied.uid && studied.person && !studied.isStepped ? dayText(studied) : momentText(studied);

/**
 * The name for messages and lists. Unsaved charts and stepped hours include their time, because
 * there may be several of them.
 */
export const citedName = (
  cited: Pick<CaseCtx, 'uid' | 'name' | 'isStepped' | 'bornDate' | 'person'>,
): string => {
  const { uid, name, isStepped } = cited;
  return uid && !isStepped ? name : `${name} ${momentText(cited)}`.trim();
};
