import type { ChatMessage } from '@vondrel/bridge';
import { textOf } from './fields';

/** Everything in which the interfaces of providers differ. */
export interface Protocol {
  /** Shown on the settings page. */
  hint: string;
  /** Other names that stored settings may use, in lower case. */
  otherNames: string[];
  /** Turns the configured address into the one that the paths are appended to. */
  root: (base: string) => string;
  chatPath: string;
  modelsPath: string;
  /** Headers besides `Authorization`. */
  headers?: (key: string | undefined) => Record<string, string>;
  conversation: (messages: ChatMessage[]) => object;

  /** The field that carries the output limit. */
  limitKey: 'max_tokens' | 'max_output_tokens';
  /** Some providers use this name instead. */
  otherLimitKey?: 'max_completion_tokens';
  needsLimit?: true;

  /** A reply without any of these fields doesn't come from a model. */
  answerIn: string[];
  readAnswer: (json: Record<string, unknown>) => ByokReply;
  /** Undefined for events that carry no part of the answer. */
  readEvent: (json: unknown, event: string | undefined) => SseStep | undefined;
}

/** An answer that wasn't streamed. */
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
  /** Why the model stopped; this may come before the last event. */
  finish?: string;
  error?: string;
  done?: true;
}

export const failed = (error: string): SseStep => ({ error, done: true });
export const stepOf = (field: 'text' | 'reasoning' | 'finish', value: unknown) =>
  textOf(value) ? ({ [field]: value } as SseStep) : undefined;
