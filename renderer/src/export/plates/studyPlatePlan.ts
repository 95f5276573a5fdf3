/*
 * Decides whether a document shows a case as text, as a Ba Zi or Zi Wei board, or not at all.
 * Texts are tried first and `system` decides the rest, where a missing or unfamiliar value counts
 * as Zi Wei. The result is plain data; nothing is drawn here.
 */
import type { PersonInput } from '../../birth/types';
import type { ChartData } from '../../charts/ziwei/types';

/** The data that a conversation has about its case. */
interface StudiedCase {
  uid?: string;
  name?: string;
  system?: string;
  chart?: ChartData | null;
  person?: PersonInput;
  baziFacts?: unknown;
  liuyaoText?: string;
  qimenText?: string;
}

/** How an exported document shows the case. */
export type PlatePlan =
  | { kind: 'none' }
  | { kind: 'text'; system: 'liuyao' | 'qimen'; text: string }
  | { kind: 'bazi'; uid: string; name: string; person: PersonInput | undefined }
  | {
      kind: 'ziwei';
      uid: string;
      name: string;
      chart: ChartData | undefined;
      person: PersonInput | undefined;
    };

const NONE: PlatePlan = { kind: 'none' };

export function studyPlatePlan(studied: StudiedCase | null | undefined): PlatePlan {
  if (!studied) return NONE;
  const { uid = '', name = '', system, person, baziFacts } = studied;
  const chart = studied.chart ?? undefined;
  const texts = { qimen: studied.qimenText?.trim(), liuyao: studied.liuyaoText?.trim() };
  // The order counts: a case with both texts is shown as qimen.
  for (const kind of ['qimen', 'liuyao'] as const) {
    const text = texts[kind];
    if (text) return { kind: 'text', system: kind, text };
    // Without this, a qimen case that has a `person` but a blank text would run on to the last
    // line and become a Zi Wei board.
    if (system === kind) return NONE;
  }
  // Facts alone are enough, so `person` may be undefined in the plan.
  if (system === 'bazi') return baziFacts || person ? { kind: 'bazi', uid, name, person } : NONE;
  return chart || person ? { kind: 'ziwei', uid, name, chart, person } : NONE;
}
