import type { ChatMessage, ChatSummary } from '@vondrel/bridge';
import { estimateWithSafety } from './tokens';
import { type CompactMsg, uncoveredMsgs, pickCompactWindow, sumTokens, usableMsgs } from './window';

/** Room that is kept free for the charts, the reference books and the answer. */
const RESERVED_TOKENS = 3000;
const SUMMARY_HEAD = '【历史对话摘要（供参考，不必重复回答）】';

interface Conversation {
  msgs: readonly CompactMsg[];
  /** The question as it is sent. */
  currentText: string;
  summary: ChatSummary | null;
  keepRounds: number;
  budget: number;
}

/**
 * The messages that are sent to the model: the summary, the messages since then, and the question.
 */
export function buildRelayMessages(conversation: Conversation): {
  messages: ChatMessage[];
  /** The number of rounds that were left out because there was no room. */
  droppedRounds: number;
} {
  const { msgs, currentText, summary, keepRounds, budget } = conversation;
  const since = uncoveredMsgs(usableMsgs(msgs), summary);
  const history = since.length > 0 ? since : pickCompactWindow(msgs, keepRounds).keep;
  const summaryText = summary && `${SUMMARY_HEAD}\n${summary.text}`;
  const taken = [summaryText ?? '', currentText].map(estimateWithSafety);
  let room = budget - RESERVED_TOKENS - taken.reduce((sum, tokens) => sum + tokens);
  room -= sumTokens(history);
  let droppedRounds = 0;
  for (; room < 0 && 2 * droppedRounds < history.length; droppedRounds++) {
    room += sumTokens(history.slice(2 * droppedRounds, 2 * droppedRounds + 2));
  }
  return {
    messages: [
      ...(summaryText ? [{ role: 'user' as const, content: summaryText }] : []),
      ...history.slice(2 * droppedRounds).map(({ role, content }) => ({ role, content })),
      { role: 'user', content: currentText },
    ],
    droppedRounds,
  };
}
