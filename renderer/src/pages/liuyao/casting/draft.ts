import {
  backsToYaoValue,
  buildLiuYaoChart,
  type CastMethod,
  type LiuYaoChart,
  type LiuYaoInput,
} from '@vondrel/liuyao';
import { resolveAskTime } from '../../../birth/askTime';
import {
  type BirthMode,
  type BirthTimeResult,
  type BirthTimeState,
  stateFromDate,
  withMode,
} from '../../../birth/birthTime';
import { toSolar } from '../../../birth/toSolar';

/** One throw of three coins; true is a back. */
export interface Toss {
  coins: readonly boolean[];
  backs: number;
  value: number;
}

/**
 * The contents of the casting dialog. What was entered for one method stays when another is chosen.
 */
export interface CastingDraft {
  question: string;
  category: string;
  time: BirthTimeState;
  method: CastMethod;
  /** In the order cast: the first is 初爻. */
  tosses: readonly Toss[];
  /** Digits only; a single number stands in the first. */
  numbers: readonly [string, string];
  /** Line values from 初爻 up; 0 until chosen. */
  manual: readonly number[];
  addHour: boolean;
}

/** What the user has changed in the dialog. `time` is one that was entered by hand. */
export interface EnteredCast extends Partial<CastingDraft> {
  /** When the lines or numbers were begun. */
  castTime?: BirthTimeState;
  /** The calendar in which a time that was not entered is shown. */
  calendar?: BirthMode;
}

export const newDraft = (now: Date): CastingDraft => ({
  question: '',
  category: '',
  time: stateFromDate(now),
  method: 'ONLINE',
  tosses: [],
  numbers: ['', ''],
  manual: [0, 0, 0, 0, 0, 0],
  addHour: false,
});

/** The time of the hexagram. `opened` is the one that the dialog began with. */
export const timeOf = (
  { time, castTime, calendar = 'solar' }: EnteredCast,
  opened: BirthTimeState,
): BirthTimeState => time ?? withMode(castTime ?? opened, calendar);

export function tossOnce(): Toss {
  const coins = [...crypto.getRandomValues(new Uint8Array(3))].map((byte) => (byte & 1) === 1);
  const backs = coins.filter(Boolean).length;
  return { coins, backs, value: backsToYaoValue(backs) };
}

/** Whether there is a line or a number for the chosen method. */
export function isBegun({ method, tosses, numbers, manual }: CastingDraft): boolean {
  if (method === 'ONLINE') return tosses.length > 0;
  return method === 'MANUAL' ? manual.some((value) => value > 0) : numbers.some(Boolean);
}

/** Whether all six lines are there, for the methods that need them. */
export function hasAllLines({ method, tosses, manual }: CastingDraft): boolean {
  if (method === 'ONLINE') return tosses.length === 6;
  return method !== 'MANUAL' || manual.every((value) => value > 0);
}

/**
 * What the user would lose by closing the dialog, including input for another method or from before
 * a crash.
 */
export function lossOf({ question, tosses, numbers, manual }: CastingDraft): string | undefined {
  if (tosses.length > 0) return '摇出来的爻';
  if (manual.some((value) => value > 0)) return '选好的爻';
  return question || numbers.some(Boolean) ? '刚才填写的内容' : undefined;
}

/** The day of a hexagram begins at 23:00. */
export const momentOf = ({ time }: CastingDraft): BirthTimeResult =>
  resolveAskTime(time, 'nextDay');

/** Throws an error with a message for the user if something is missing or wrong. */
export function castDraft(draft: CastingDraft): LiuYaoChart {
  const moment = momentOf(draft);
  if (!moment.ok) throw new Error(moment.error);
  const askTime = toSolar(moment.value);
  if (!askTime) throw new Error('起卦时间无效，请检查日期和时间');
  return buildLiuYaoChart({
    askTime,
    method: draft.method,
    question: draft.question.trim(),
    category: draft.category,
    ...linesOf(draft),
  });
}

function linesOf(
  draft: CastingDraft,
): Pick<LiuYaoInput, 'yao' | 'backs' | 'numbers' | 'addHourToMoving'> {
  const { method, tosses, manual, numbers } = draft;
  switch (method) {
    case 'ONLINE':
      if (!hasAllLines(draft)) throw new Error('请先摇满六爻（共六次）');
      return { yao: tosses.map(({ value }) => value), backs: tosses.map(({ backs }) => backs) };
    case 'MANUAL':
      if (!hasAllLines(draft)) throw new Error('请选满六爻（自上而下：上爻 → 初爻）');
      return { yao: [...manual] };
    case 'NUMBER_1':
      if (!numbers[0]) throw new Error('请输入起卦数字');
      return { numbers: [...numbers[0]].map(Number) };
    case 'NUMBER_2': {
      const values = numbers.map(Number);
      if (values.some((value) => !(value > 0))) throw new Error('请填写两个有效数字（非 0）');
      return { numbers: values, addHourToMoving: draft.addHour };
    }
    default:
      return {};
  }
}
