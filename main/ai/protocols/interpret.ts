/*
 * Translates the events of three streaming interfaces into one form, SseStep. interpretSse handles
 * the end mark and unparsable data itself and passes other JSON to the interpreter that
 * INTERPRETERS holds for the protocol. The interpreters keep no state between events, so joining
 * the text and remembering the finish reason falls to the caller. They read through the helpers of
 * fields.ts, so a field of an unexpected type counts as empty.
 */
import type { AiProtocol } from '@vondrel/bridge';
import {
  errorTextOf,
  fieldsOf,
  listOf,
  parseJson,
  pickReasoning,
  pickText,
  textOf,
} from './fields';
import type { SseBlock } from './sse';

/** What one event of a provider's stream means. */
export interface SseStep {
  text?: string;
  reasoning?: string;
  /** The provider's reason to stop, kept until the end. */
  finish?: string;
  error?: string;
  done?: true;
}

type Interpreter = (json: unknown, event: string | undefined) => SseStep | undefined;

/**
 * The interpreters are function declarations, which are hoisted, so the table can name them before
 * they appear.
 */
const INTERPRETERS: Record<AiProtocol, Interpreter> = {
  'openai-completions': interpretCompletions,
  'openai-responses': interpretResponses,
  'anthropic-messages': interpretAnthropic,
};

/** No value for events that carry nothing of the answer. */
export function interpretSse(protocol: AiProtocol, { event, data }: SseBlock): SseStep | undefined {
  const text = data.trim();
  // Has to come before parsing: [DONE] isn't JSON and would be dropped like other unreadable data.
  if (text === '[DONE]') return { done: true };
  const json = parseJson(text);
  return json === undefined ? undefined : INTERPRETERS[protocol](json, event);
}

const failed = (error: string): SseStep => ({ error, done: true });
/**
 * Empty text gives undefined, which callers can spread without effect or pass over with ??.
 */
const textStep = (text: string): SseStep | undefined => (text ? { text } : undefined);
const reasoningStep = (text: string): SseStep | undefined =>
  text ? { reasoning: text } : undefined;

function interpretCompletions(json: unknown): SseStep | undefined {
  // An error goes first, since such an event may have no choices. errorTextOf also takes a
  // top-level message string for one.
  const error = errorTextOf(json);
  if (error) return failed(error);
  const { delta, finish_reason } = fieldsOf(listOf(fieldsOf(json).choices)[0]);
  const finish = textOf(finish_reason);
  // One chunk can carry several of these. A delta with reasoning_content '想' and content '' gives
  // just { reasoning: '想' }.
  const step = {
    ...reasoningStep(pickReasoning(delta)),
    ...textStep(pickText(fieldsOf(delta).content)),
    ...(finish && { finish }),
  };
  return Object.keys(step).length > 0 ? step : undefined;
}

function interpretResponses(json: unknown, event: string | undefined): SseStep | undefined {
  const { type, delta, response } = fieldsOf(json);
  const text = textOf(delta);
  switch (event ?? type) {
    case 'response.output_text.delta':
    case 'response.refusal.delta':
      return textStep(text);
    case 'response.reasoning_summary_text.delta':
    case 'response.reasoning_text.delta':
      return reasoningStep(text);
    case 'response.completed':
      return { done: true };
    case 'response.incomplete':
      // 'length' is a name that isTruncatedFinish recognises as a reached limit.
      return { done: true, finish: 'length' };
    case 'response.failed':
      return failed(errorTextOf(response) || '上游返回 response.failed');
    case 'error':
      return failed(errorTextOf(json) || '上游返回错误');
    default: {
      const error = errorTextOf(json);
      return error ? failed(error) : textStep(text);
    }
  }
}

function interpretAnthropic(json: unknown, event: string | undefined): SseStep | undefined {
  const { type, delta, content_block: block } = fieldsOf(json);
  switch (event ?? type) {
    case 'content_block_delta':
      return anthropicDelta(fieldsOf(delta));
    case 'content_block_start': {
      const { type: kind, text, thinking } = fieldsOf(block);
      if (kind === 'text') return textStep(textOf(text));
      return kind === 'thinking' || kind === 'reasoning'
        ? reasoningStep(textOf(thinking))
        : undefined;
    }
    case 'message_delta': {
      // The end comes separately with message_stop, so done isn't set here.
      const finish = textOf(fieldsOf(delta).stop_reason);
      return finish ? { finish } : undefined;
    }
    case 'message_stop':
      return { done: true };
    case 'error':
      return failed(errorTextOf(json) || '上游返回错误');
    default:
      return undefined;
  }
}

function anthropicDelta({ type, text, thinking }: Record<string, unknown>): SseStep | undefined {
  switch (type) {
    case 'text_delta':
      return textStep(textOf(text));
    case 'thinking_delta':
      return reasoningStep(textOf(thinking));
    case 'input_json_delta':
    case 'signature_delta':
      return undefined;
    default:
      return textStep(textOf(text)) ?? reasoningStep(textOf(thinking));
  }
}
