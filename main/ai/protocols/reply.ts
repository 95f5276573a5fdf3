/*
 * Turns what a provider sends back into the app's own shapes: a whole JSON reply, one event of a
 * stream, or a list of models. What differs between protocols comes from their `PROTOCOLS` entry,
 * while an error in a whole reply is looked for here and wins over any answer.
 */
import type { AiModel, AiProtocol } from '@vondrel/bridge';
import { distinct, wholeAboveZero } from '../config/normalize';
import { errorTextOf, fieldsOf, listOf, nameOf, parseJson, textOf } from './fields';
import type { ByokReply, SseStep } from './protocol';
import { PROTOCOLS } from './protocols';
import type { SseBlock } from './sse';

export const isWebPage = (body: string): boolean => /^\s*<(!doctype|html)/i.test(body);

/**
 * An error reply counts too, so `parseChatResponse` gets to read its message.
 */
export function isChatResponse(protocol: AiProtocol, json: unknown): boolean {
  const fields = fieldsOf(json);
  return errorTextOf(json) !== '' || PROTOCOLS[protocol].answerIn.some((name) => name in fields);
}

export function parseChatResponse(protocol: AiProtocol, json: unknown): ByokReply {
  const error = errorTextOf(json);
  if (error) return { text: '', reasoning: '', truncated: false, error };
  return PROTOCOLS[protocol].readAnswer(fieldsOf(json));
}

/** Undefined for events that carry no part of the answer. */
export function interpretSse(protocol: AiProtocol, { event, data }: SseBlock): SseStep | undefined {
  const text = data.trim();
  // Checked before parsing, because this end mark is not JSON.
  if (text === '[DONE]') return { done: true };
  const json = parseJson(text);
  return json === undefined ? undefined : PROTOCOLS[protocol].readEvent(json, event);
}

/** Reads a provider's list of models, which comes in several shapes. */
export function parseModelList(json: unknown): AiModel[] {
  const { data, models } = fieldsOf(json);
  // An array is left out here, since its indexes would become model ids.
  const named = Array.isArray(models) ? [] : Object.entries(fieldsOf(models));
  return distinct([
    ...listOf(data).map((entry) => modelOf(entry)),
    ...listOf(models).map((entry) => modelOf(entry)),
    ...named.map(([key, entry]) => modelOf(entry, key)),
  ]);
}

function modelOf(entry: unknown, key?: string): AiModel {
  const fields = fieldsOf(entry);
  // A key from the `models` object wins over an id inside the entry.
  const id = (key ?? (textOf(entry) || nameOf(fields.id ?? fields.name))).trim();
  const name = textOf(fields.display_name) || textOf(fields.name);
  // `??` skips only missing values: a 0 in `max_input_tokens` hides the later names.
  const contextWindow = wholeAboveZero(
    fields.max_input_tokens ??
      fields.contextWindow ??
      fields.context_length ??
      fields.max_context_length,
  );
  const maxTokens = wholeAboveZero(
    fields.max_output_tokens ?? fields.maxTokens ?? fields.max_tokens,
  );
  return {
    id,
    ...(name && name !== id && { name }),
    ...(contextWindow && { contextWindow }),
    ...(maxTokens && { maxTokens }),
  };
}
