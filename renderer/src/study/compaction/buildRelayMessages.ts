import type { ChatMessage, ChatSummary, SentChart } from '@vondrel/bridge';
import { areSameCharts, chartsOf, withCharts } from '../cases/sentChart';
import { estimateWithSafety } from './tokens';
import {
  type CompactMsg,
  coveredMsgs,
  pickCompactWindow,
  sumTokens,
  uncoveredMsgs,
  usableMsgs,
} from './window';

/** Room that is kept free for the charts, the reference books and the answer. */
const RESERVED_TOKENS = 3000;
const SUMMARY_HEAD = '【历史对话摘要（供参考，不必重复回答）】';

interface Conversation {
  msgs: readonly CompactMsg[];
  /** The question as it is sent. */
  currentText: string;
  /** The charts that are sent with it. What is said about others is marked, and every change. */
  charts: readonly SentChart[];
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
  const { msgs, currentText, charts, summary, keepRounds, budget } = conversation;
  const since = uncoveredMsgs(usableMsgs(msgs), summary);
  const history = since.length > 0 ? since : pickCompactWindow(msgs, keepRounds).keep;
  const summarised = chartsOf(coveredMsgs(msgs, summary));
  const summaryText = summary && `${SUMMARY_HEAD}\n${withCharts(summary.text, summarised, charts)}`;
  const taken = [summaryText ?? '', currentText].map(estimateWithSafety);
  let room = budget - RESERVED_TOKENS - taken.reduce((sum, tokens) => sum + tokens);
  room -= sumTokens(history);
  let droppedRounds = 0;
  for (; room < 0 && 2 * droppedRounds < history.length; droppedRounds++) {
    room += sumTokens(history.slice(2 * droppedRounds, 2 * droppedRounds + 2));
  }
  const said: CompactMsg[] = [
    ...history.slice(2 * droppedRounds),
    { role: 'user', content: currentText, charts },
  ];
  /** The charts of the question before. */
  let last = summarised;
  const markedText = ({ role, content, charts: about = [] }: CompactMsg, i: number): string => {
    // An answer is marked only if its question was left out.
    if (about.length === 0 || (role === 'assistant' && i > 0)) return content;
    // Else 那财运呢 would go on about the other chart.
    const isChanged = last.length > 0 && !areSameCharts(last, about);
    last = about;
    return withCharts(content, about, charts, isChanged);
  };
  return {
    messages: [
      ...(summaryText ? [{ role: 'user' as const, content: summaryText }] : []),
      ...said.map((msg, i) => ({ role: msg.role, content: markedText(msg, i) })),
    ],
    droppedRounds,
  };
}
