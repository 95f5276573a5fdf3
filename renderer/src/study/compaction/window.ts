import type { ChatRole, ChatSummary, SentChart } from '@vondrel/bridge';
import { estimateWithSafety } from './tokens';

/** A message that can be sent to the model again. */
export interface CompactMsg {
  role: ChatRole;
  /** Of a failed answer only the part that had arrived, which may be empty. */
  content: string;
  /** The charts that were sent with the question, also for its answer. */
  charts?: readonly SentChart[];
  /** The id of the stored message; missing until it is stored. */
  dbId?: number;
  streaming?: boolean;
}

/** Leaves out answers that are still being written, and those that have brought nothing. */
export const usableMsgs = <Msg extends CompactMsg>(msgs: readonly Msg[]): Msg[] =>
  msgs.filter(({ streaming, content }) => !streaming && content);

export const sumTokens = (msgs: readonly CompactMsg[]): number =>
  msgs.reduce((sum, { content }) => sum + estimateWithSafety(content), 0);

/**
 * Splits the messages: the newest rounds are kept as they are, the others are summarised. A round
 * is a question and its answer.
 */
export function pickCompactWindow<Msg extends CompactMsg>(
  msgs: readonly Msg[],
  keepRounds: number,
) {
  const usable = usableMsgs(msgs);
  const start = Math.max(0, usable.length - 2 * keepRounds);
  return { toCompact: usable.slice(0, start), keep: usable.slice(start) };
}

const isCovered = ({ dbId = 0 }: CompactMsg, { upToMsgId }: ChatSummary): boolean =>
  dbId <= upToMsgId;

export const uncoveredMsgs = <Msg extends CompactMsg>(
  msgs: readonly Msg[],
  summary: ChatSummary | null,
): readonly Msg[] => (summary ? msgs.filter((msg) => !isCovered(msg, summary)) : msgs);

export const coveredMsgs = (
  msgs: readonly CompactMsg[],
  summary: ChatSummary | null,
): readonly CompactMsg[] =>
  summary ? usableMsgs(msgs).filter((msg) => isCovered(msg, summary)) : [];
