import type { AiModel, AiProtocol } from '@vondrel/bridge';
import { distinct, wholeAboveZero } from '../config/normalize';
import {
  errorTextOf,
  fieldsOf,
  isThought,
  isTruncatedFinish,
  listOf,
  nameOf,
  pickReasoning,
  pickText,
  textOf,
} from './fields';

/** A whole answer in one piece. */
export interface ByokReply {
  text: string;
  reasoning: string;
  truncated: boolean;
  error?: string;
}

const READERS: Record<AiProtocol, (json: Record<string, unknown>) => ByokReply> = {
  'openai-completions': readCompletion,
  'openai-responses': readResponse,
  'anthropic-messages': readAnthropicMessage,
};

/** Where each protocol keeps the answer; a reply without it comes from something else. */
const CONTAINERS: Record<AiProtocol, string[]> = {
  'openai-completions': ['choices'],
  'openai-responses': ['output', 'output_text'],
  'anthropic-messages': ['content'],
};

export function isChatResponse(protocol: AiProtocol, json: unknown): boolean {
  const fields = fieldsOf(json);
  return errorTextOf(json) !== '' || CONTAINERS[protocol].some((name) => name in fields);
}

export const isWebPage = (body: string): boolean => /^\s*<(!doctype|html)/i.test(body);

export function parseChatResponse(protocol: AiProtocol, json: unknown): ByokReply {
  const error = errorTextOf(json);
  if (error) return { text: '', reasoning: '', truncated: false, error };
  return READERS[protocol](fieldsOf(json));
}

function readCompletion({ choices }: Record<string, unknown>): ByokReply {
  const { message, finish_reason: finish } = fieldsOf(listOf(choices)[0]);
  return {
    text: pickText(fieldsOf(message).content),
    reasoning: pickReasoning(message),
    truncated: isTruncatedFinish(finish),
  };
}

function readAnthropicMessage({ content, stop_reason }: Record<string, unknown>): ByokReply {
  const parts = listOf(content).map(fieldsOf);
  const thoughts = parts
    .filter(isThought)
    .map(({ thinking, text }) => textOf(thinking) || textOf(text));
  const texts = parts.filter(({ type }) => type === 'text').map(({ text }) => textOf(text));
  return {
    text: texts.join(''),
    reasoning: thoughts.join(''),
    truncated: isTruncatedFinish(stop_reason),
  };
}

function readResponse(json: Record<string, unknown>): ByokReply {
  let text = '';
  let reasoning = '';
  for (const { type, summary, content } of listOf(json.output).map(fieldsOf)) {
    const parts = listOf(content).map(fieldsOf);
    if (type === 'reasoning')
      reasoning += Array.isArray(summary)
        ? summary.map((part) => textOf(fieldsOf(part).text)).join('')
        : textOf(content);
    else if (type === 'message')
      for (const part of parts) {
        if (part.type === 'output_text' || part.type === 'text') text += textOf(part.text);
        else if (part.type === 'refusal') text += textOf(part.refusal);
      }
  }
  const { reason } = fieldsOf(json.incomplete_details);
  return {
    text: text || textOf(json.output_text),
    reasoning,
    truncated: json.status === 'incomplete' || isTruncatedFinish(reason),
  };
}

/** The models that a provider offers, whichever shape its list has. */
export function parseModelList(json: unknown): AiModel[] {
  const { data, models } = fieldsOf(json);
  const named = Array.isArray(models) ? [] : Object.entries(fieldsOf(models));
  return distinct([
    ...listOf(data).map((entry) => modelOf(entry)),
    ...listOf(models).map((entry) => modelOf(entry)),
    ...named.map(([key, entry]) => modelOf(entry, key)),
  ]);
}

function modelOf(entry: unknown, key?: string): AiModel {
  const fields = fieldsOf(entry);
  const id = (key ?? (textOf(entry) || nameOf(fields.id ?? fields.name))).trim();
  const name = textOf(fields.display_name) || textOf(fields.name);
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
