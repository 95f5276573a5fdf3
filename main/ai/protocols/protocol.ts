import type { ChatMessage } from '@vondrel/bridge';
import { textOf } from './fields';

/** All that differs between the languages that providers speak. */
export interface Protocol {
  /** For the settings page. */
  hint: string;
  /** Further names under which settings may have it, in lower case. */
  otherNames: string[];
  /** The address below which the paths lie. */
  root: (base: string) => string;
  chatPath: string;
  modelsPath: string;
  /** Besides the usual one for the key. */
  headers?: (key: string | undefined) => Record<string, string>;
  conversation: (messages: ChatMessage[]) => object;

  /** The field that carries the output limit. */
  limitKey: 'max_tokens' | 'max_output_tokens';
  /** What some providers call this field. */
  otherLimitKey?: 'max_completion_tokens';
  needsLimit?: true;

  /** Where the answer is; a reply without it comes from something else. */
  answerIn: string[];
  readAnswer: (json: Record<string, unknown>) => ByokReply;
  /** No value for events that carry nothing of the answer. */
  readEvent: (json: unknown, event: string | undefined) => SseStep | undefined;
}

/** A whole answer in one piece. */
export interface ByokReply {
  text: string;
  reasoning: string;
  truncated: boolean;
  error?: string;
}

/** What one event of a provider's stream means. */
export interface SseStep {
  text?: string;
  reasoning?: string;
  /** The provider's reason to stop, kept until the end. */
  finish?: string;
  error?: string;
  done?: true;
}

export const failed = (error: string): SseStep => ({ error, done: true });
export const stepOf = (field: 'text' | 'reasoning' | 'finish', value: unknown) =>
  textOf(value) ? ({ [field]: value } as SseStep) : undefined;
