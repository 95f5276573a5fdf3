import { isRecord } from '@vondrel/bridge';
import type { PersonInput } from '../../birth/types';

/** The data that is needed to show a case if the archive no longer has it. */
export interface CaseSnapshot {
  /** The facts of a hexagram or a qimen board. */
  docText?: string;
  /** The birth of a person. The chart is calculated from it again. */
  person?: PersonInput;
  /** When the snapshot was made, in ISO 8601. */
  at?: string;
}

/**
 * A case in a stored conversation. Other versions may have written it, so any field may be missing.
 */
export interface CaseDesc {
  uid: string;
  name: string;
  gender: string;
  bornDate: string;
  system?: string;
  /** Used instead of `system` if a report is about a qimen case. */
  qimen?: true;
  /** The birth in `snap` isn't the one that the archive has for the person. */
  stepped?: true;
  /** Only in reports: the `board` of the chart, as in `SentChart`. */
  board?: string;
  snap?: CaseSnapshot;
}

interface ChatMeta {
  /** The main case is the first one. */
  cases: CaseDesc[];
  /** True if the charts are sent with questions. */
  ref: boolean;
}

/** Returns null for a conversation without cases. */
export const buildChatMeta = (cases: readonly CaseDesc[], ref: boolean): string | null =>
  cases.length > 0 ? JSON.stringify({ cases, ref }) : null;

/** Before 1.0.0, only the list of cases was stored. Invalid text counts as no cases. */
export function parseChatMeta(text: string | null | undefined): ChatMeta {
  const stored = parsed(text);
  const cases = Array.isArray(stored) ? stored : fieldsOf(stored)['cases'];
  if (!Array.isArray(cases)) return { cases: [], ref: true };
  return {
    cases: cases.filter(isRecord) as unknown as CaseDesc[],
    ref: fieldsOf(stored)['ref'] !== false,
  };
}

function parsed(text: string | null | undefined): unknown {
  try {
    return text ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}

const fieldsOf = (value: unknown) => (isRecord(value) ? value : {});

/** Returns the fields that have the right type; undefined if there are none. */
export function normalizeCaseSnapshot(value: unknown): CaseSnapshot | undefined {
  const { docText, person, at } = fieldsOf(value);
  const snapshot: CaseSnapshot = {
    ...(typeof docText === 'string' && docText.trim() && { docText }),
    ...(isRecord(person) && { person: person as unknown as PersonInput }),
    ...(typeof at === 'string' && at && { at }),
  };
  return Object.keys(snapshot).length > 0 ? snapshot : undefined;
}
