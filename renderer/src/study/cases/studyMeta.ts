import type { PersonInput } from '../../birth/types';

/** What is needed to show a case again when the archive no longer has it. */
export interface CaseSnapshot {
  /** The facts of a hexagram or a qimen board. */
  docText?: string;
  /** The birth of a person, from which the chart is arranged anew. */
  person?: PersonInput;
  /** When it was written, by ISO 8601. */
  at?: string;
}

/** One case of a stored conversation. Older and newer versions read it: any member may be missing. */
export interface CaseDesc {
  uid: string;
  name: string;
  gender: string;
  bornDate: string;
  system?: string;
  /** In place of `system` where a reading was about a qimen case. */
  qimen?: true;
  /** The birth in `snap` isn't the one that the archive has for the person. */
  stepped?: true;
  snap?: CaseSnapshot;
}

interface ChatMeta {
  /** The main one first. */
  cases: CaseDesc[];
  /** Whether questions take the chart along. */
  ref: boolean;
}

/** Null for a conversation without a case. */
export const buildChatMeta = (cases: readonly CaseDesc[], ref: boolean): string | null =>
  cases.length > 0 ? JSON.stringify({ cases, ref }) : null;

/** An early version stored the bare list. What cannot be read counts as no case. */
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

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const fieldsOf = (value: unknown) => (isRecord(value) ? value : {});

/** The members that are what they should be; undefined without any. */
export function normalizeCaseSnapshot(value: unknown): CaseSnapshot | undefined {
  const { docText, person, at } = fieldsOf(value);
  const snapshot: CaseSnapshot = {
    ...(typeof docText === 'string' && docText.trim() && { docText }),
    ...(isRecord(person) && { person: person as unknown as PersonInput }),
    ...(typeof at === 'string' && at && { at }),
  };
  return Object.keys(snapshot).length > 0 ? snapshot : undefined;
}
