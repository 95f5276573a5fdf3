/*
 * Describes the OpenAI Chat Completions interface as a Protocol object. Requests put the system
 * text back in front of the turns as one message. Replies, whole or streamed, are read from the
 * first choice only, through the tolerant helpers of fields.ts.
 */
import {
  errorTextOf,
  fieldsOf,
  isTruncatedFinish,
  listOf,
  pickReasoning,
  pickText,
} from './fields';
import { inTurns } from './inTurns';
import { failed, stepOf } from './protocol';
import type { Protocol } from './protocol';

export const openaiCompletions: Protocol = {
  hint: 'OpenAI Chat Completions：最通用的一档（DeepSeek / Kimi / 豆包 / 智谱 / Ollama / 多数中转站都走它）',
  otherNames: [],
  root: (base) => base,
  chatPath: '/chat/completions',
  modelsPath: '/models',
  conversation(messages) {
    const { system, turns } = inTurns(messages);
    return { messages: system ? [{ role: 'system', content: system }, ...turns] : turns };
  },
  limitKey: 'max_tokens',
  otherLimitKey: 'max_completion_tokens',
  answerIn: ['choices'],

  readAnswer({ choices }) {
    const { message, finish_reason: finish } = fieldsOf(listOf(choices)[0]);
    return {
      text: pickText(fieldsOf(message).content),
      reasoning: pickReasoning(message),
      truncated: isTruncatedFinish(finish),
    };
  },

  readEvent(json) {
    const error = errorTextOf(json);
    if (error) return failed(error);
    const { delta, finish_reason } = fieldsOf(listOf(fieldsOf(json).choices)[0]);
    // A chunk may hold reasoning, text and a finish reason at once. Empty values add no key, so a
    // chunk with none of them gives undefined below.
    const step = {
      ...stepOf('reasoning', pickReasoning(delta)),
      ...stepOf('text', pickText(fieldsOf(delta).content)),
      ...stepOf('finish', finish_reason),
    };
    return Object.keys(step).length > 0 ? step : undefined;
  },
};
