/*
 * Makes charts of picked persons and collects their notes, with a reason for each person who is
 * left out. All rows are read first; those beyond the limit are set aside, and the rest go through
 * `caseOrReason`. Notes are loaded last, because their codes depend on which charts could be made.
 */
import type { NoteRefPayload, PersonRow } from '@vondrel/bridge';
import { genderText } from '../../../birth/personInput';
import { hasBirthDate } from '../../../birth/personInput';
import { type CaseCtx, dayText } from '../../../study/cases/caseCtx';
import { caseOfPerson, type ChartRules } from '../../../study/cases/makeCase';
import { chartCode, loadNoteRefPayload } from '../../../study/notes/noteRefs';

/** How many charts go into one summary. */
export const PATTERN_LIMIT = 20;

interface SkippedPerson {
  uid: string;
  /**
   * The uid if the row is missing or its name is empty.
   */
  name: string;
  reason: string;
}

export interface PatternCases {
  /** With their charts, in the order in which they were picked. */
  cases: readonly CaseCtx[];
  /** The notes on them, for those that have any. */
  notes: readonly NoteRefPayload[];
  skipped: readonly SkippedPerson[];
}

export async function buildPanPatternCases(
  uids: readonly string[],
  limit: number,
  rules: ChartRules,
): Promise<PatternCases> {
  // A failed read counts as a missing person and doesn't reject the whole batch. Rows beyond the
  // limit are read too, for their names.
  const rows = await Promise.all(uids.map((uid) => desk.db.getPerson(uid).catch(() => null)));
  const cases: CaseCtx[] = [];
  const skipped: SkippedPerson[] = [];
  const skip = (place: number, reason: string) => {
    const uid = uids[place] ?? '';
    skipped.push({ uid, name: rows[place]?.name || uid, reason });
  };
  // The limit applies to the picks, not to the charts made: someone rejected below doesn't make
  // room for a person beyond it.
  for (let place = limit; place < uids.length; place++) {
    skip(place, `超过单次上限 ${limit} 张`);
  }
  for (const [place, row] of rows.slice(0, limit).entries()) {
    const made = caseOrReason(row, rules);
    if (typeof made === 'string') skip(place, made);
    else cases.push(made);
  }
  // Every note gets the names of all compared persons, not just its own.
  const names = cases.map(({ name }) => name);
  const notes = await Promise.all(
    cases.map(({ uid, name }, place) => loadNoteRefPayload(uid, name, chartCode(place), names)),
  );
  return { cases, notes: notes.filter((each) => each !== undefined), skipped };
}

/**
 * A string is the reason for skipping, and the caller tells the two apart by type.
 */
function caseOrReason(row: PersonRow | null | undefined, rules: ChartRules): CaseCtx | string {
  if (!row) return '档案不存在';
  if (!hasBirthDate(row)) return '缺少完整生辰，无法排盘';
  const made = caseOfPerson(row, 'ziwei', rules);
  return made.chart ? made : '排盘失败';
}

/** 1. 张三（男，1984-02-04） */
export function caseLabel(studied: CaseCtx, index: number): string {
  const about = [genderText(studied), dayText(studied)].filter(Boolean).join('，');
  return `${index + 1}. ${studied.name}（${about}）`;
}
