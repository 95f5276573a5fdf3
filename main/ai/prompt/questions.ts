import { questionIn } from '@vondrel/bridge';
import type { RelayRequest } from '@vondrel/bridge';
import { inSimplified } from '@vondrel/bridge/chinese';

/** A longer question is never taken for a follow-up to the previous one. */
const FOLLOWUP_MAX_CHARS = 24;
const EARLIER_CHARS = 200;
/** Questions about a whole book are no follow-ups. */
const META_QUESTION_RE =
  /目录|哪些|有什么|有啥|讲什么|说什么|介绍|概览|大纲|结构|包含|全书|篇幅|几篇|多少篇/;

/** Names the charts of an earlier question. */
const CHARTS_RE = /^（已引用案例：.*）\n/;

/**
 * What the user has asked, in the characters of the books. A skill or the names of charts would
 * match other entries.
 */
const questionsOf = ({ messages }: RelayRequest): string[] =>
  messages
    .filter(({ role, content }) => role === 'user' && typeof content === 'string')
    .map(({ content }) => inSimplified(questionIn(content).replace(CHARTS_RE, '').trim()))
    .filter(Boolean);

export const lastQuestion = (request: RelayRequest): string => questionsOf(request).at(-1) ?? '';

/**
 * The previous one or two questions as search text, for a follow-up like 「那财帛呢」 that matches
 * nothing by itself. Null if the last question is no follow-up.
 */
export function followUpQueryFor(request: RelayRequest): string | null {
  const asked = questionsOf(request);
  const text = asked.pop() ?? '';
  if (asked.length === 0) return null;
  if (text.length > FOLLOWUP_MAX_CHARS || META_QUESTION_RE.test(text)) return null;
  return asked
    .slice(-2)
    .map((earlier) => earlier.slice(0, EARLIER_CHARS))
    .join(' ');
}
