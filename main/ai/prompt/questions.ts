import type { RelayRequest } from '@vondrel/bridge';

/** A longer question is never taken for a follow-up to the previous one. */
const FOLLOWUP_MAX_CHARS = 24;
const EARLIER_CHARS = 200;
/** Questions about a whole book are no follow-ups. */
const META_QUESTION_RE =
  /目录|哪些|有什么|有啥|讲什么|说什么|介绍|概览|大纲|结构|包含|全书|篇幅|几篇|多少篇/;

export function lastUserText({ messages }: RelayRequest): string {
  const content: unknown = messages.findLast(({ role }) => role === 'user')?.content;
  return typeof content === 'string' ? content : '';
}

/**
 * The previous one or two questions as search text, for a follow-up like 「那财帛呢」 that matches
 * nothing by itself. Null if the question is no follow-up.
 */
export function followUpQueryFor({ messages }: RelayRequest, question: string): string | null {
  const asked = messages
    .filter(({ role, content }) => role === 'user' && typeof content === 'string')
    .map(({ content }) => content.trim())
    .filter(Boolean);
  const text = question.trim();
  if (asked.length < 2 || asked.at(-1) !== text) return null;
  if (text.length > FOLLOWUP_MAX_CHARS || META_QUESTION_RE.test(text)) return null;
  return asked
    .slice(-3, -1)
    .map((earlier) => earlier.slice(0, EARLIER_CHARS))
    .join(' ');
}
