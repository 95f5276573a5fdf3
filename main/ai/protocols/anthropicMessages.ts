/*
 * Describes the Anthropic Messages interface as a Protocol object: addresses, headers, request
 * body and the reading of replies. A whole reply goes through readAnswer, and a stream goes event
 * by event through readEvent, which hands content deltas to readDelta. The helpers of fields.ts
 * turn values of the wrong type into empty ones, so an odd field yields no text instead of an
 * exception.
 */
import { errorTextOf, fieldsOf, isThought, isTruncatedFinish, listOf, textOf } from './fields';
import { inTurns } from './inTurns';
import { failed, stepOf } from './protocol';
import type { Protocol, SseStep } from './protocol';

const ANTHROPIC_VERSION = '2023-06-01';

export const anthropicMessages: Protocol = {
  hint: 'Anthropic Messages：Claude 原生格式（x-api-key + anthropic-version，max_tokens 必填）',
  otherNames: ['anthropic', 'messages'],
  // An address that ends in /v1 or /V1 stays as it is. It must come without a trailing slash: /v1/
  // would get a second /v1.
  root: (base) => (/\/v1$/i.test(base) ? base : `${base}/v1`),
  chatPath: '/messages',
  modelsPath: '/models?limit=1000',
  headers: (key) => ({ ...(key && { 'x-api-key': key }), 'anthropic-version': ANTHROPIC_VERSION }),
  conversation(messages) {
    const { system, turns } = inTurns(messages);
    return { messages: turns, ...(system && { system }) };
  },
  limitKey: 'max_tokens',
  needsLimit: true,
  answerIn: ['content'],

  readAnswer({ content, stop_reason }) {
    const parts = listOf(content).map(fieldsOf);
    const texts = parts.filter(({ type }) => type === 'text');
    const thoughts = parts.filter(isThought);
    return {
      text: texts.map(({ text }) => textOf(text)).join(''),
      reasoning: thoughts.map(({ thinking, text }) => textOf(thinking) || textOf(text)).join(''),
      truncated: isTruncatedFinish(stop_reason),
    };
  },

  readEvent(json, event) {
    const { type, delta, content_block: block } = fieldsOf(json);
    // The name on the SSE event line wins; the type in the JSON serves when there is none.
    switch (event ?? type) {
      case 'content_block_delta':
        return readDelta(fieldsOf(delta));
      case 'content_block_start': {
        const { type: kind, text, thinking } = fieldsOf(block);
        if (kind === 'text') return stepOf('text', text);
        return isThought({ type: kind }) ? stepOf('reasoning', thinking) : undefined;
      }
      case 'message_delta':
        // Gives the reason only; the stream goes on until message_stop.
        return stepOf('finish', fieldsOf(delta).stop_reason);
      case 'message_stop':
        return { done: true };
      case 'error':
        return failed(errorTextOf(json) || '上游返回错误');
      default:
        return undefined;
    }
  },
};

function readDelta({ type, text, thinking }: Record<string, unknown>): SseStep | undefined {
  switch (type) {
    case 'text_delta':
      return stepOf('text', text);
    case 'thinking_delta':
      return stepOf('reasoning', thinking);
    case 'input_json_delta':
    case 'signature_delta':
      return undefined;
    default:
      // An unknown kind of delta still counts if it carries text or, failing that, thinking.
      return stepOf('text', text) ?? stepOf('reasoning', thinking);
  }
}
