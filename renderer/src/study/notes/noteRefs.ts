import type { NoteRefPayload, NoteRow } from '@vondrel/bridge';
import { keywordPattern } from '@vondrel/bridge/chinese';
import { headOf } from '../../lib/cutText';
import { localTime } from '../../lib/localTime';
import { maskContacts } from './maskContacts';

/** Limits: notes for each person, characters of each note, and characters of all notes together. */
const NOTE_REF_CAPS = { perChart: 50, perNote: 500, total: 20_000 };

/** Replaces a person's name in texts that are sent: 档案A, 档案B … */
export const chartCode = (index: number): string =>
  `档案${String.fromCharCode(65 + (Math.max(0, index) % 26))}`;

/**
 * Tells the AI whose notes it gets. It is told the place of each chart in the request, such as
 * 第1张盘, because notes are sent without names. An empty place has no code.
 */
export const codesText = (places: readonly string[]): string =>
  `批注中${places.flatMap((place, i) => (place ? `「${chartCode(i)}」是${place}` : [])).join('，')}。`;

/**
 * The notes on a person for a question; undefined if there are none. `names` are those of all
 * persons of the question, in the order of their codes.
 */
export async function loadNoteRefPayload(
  uid: string | undefined,
  name: string,
  code = chartCode(0),
  names: readonly string[] = [],
): Promise<NoteRefPayload | undefined> {
  const codes = new Map(names.map((each, i) => [each.trim(), chartCode(i)]));
  codes.set(name.trim(), code);
  const rows = uid ? await desk.db.listNotes(uid).catch(() => []) : [];
  const notes: NoteRefPayload['notes'] = [];
  const { perChart, perNote, total } = NOTE_REF_CAPS;
  let length = 0;
  for (const row of rows.toSorted((a, b) => (timeOf(a) < timeOf(b) ? -1 : 1))) {
    const whole = maskContacts(scrubNames(row.note?.trim() ?? '', codes));
    if (!whole) continue;
    const text = whole.length > perNote ? `${headOf(whole, perNote)}…` : whole;
    length += text.length;
    if (notes.length === perChart || length > total) break;
    notes.push({ time: localTime(timeOf(row)).slice(0, 16), text });
  }
  return uid && notes.length > 0 ? { uid, name: code, notes } : undefined;
}

const timeOf = ({ updateTime, createTime }: NoteRow): string => updateTime || createTime || '';

/**
 * Replaces the names with their codes, in simplified and in traditional characters. Names of one
 * character are skipped, because they are also common words.
 */
function scrubNames(text: string, codes: ReadonlyMap<string, string>): string {
  // Longer names come first, because they may contain others.
  const wanted = [...codes]
    .filter(([name]) => name.length > 1)
    .toSorted(([a], [b]) => b.length - a.length)
    .map(([name, code]) => ({ pattern: keywordPattern(name), code }));
  const scrub = (part: string, at: number): string => {
    const name = wanted[at];
    if (!name) return part;
    return part
      .split(name.pattern)
      .map((rest) => scrub(rest, at + 1))
      .join(name.code);
  };
  return scrub(text, 0);
}
