import { isRecord } from '@vondrel/bridge';

type Fields = Record<string, unknown>;

/**
 * The fields of an object. Any other value gives an empty record, since a server may send anything.
 */
export const fieldsOf = (value: unknown): Fields => (isRecord(value) ? value : {});

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
/** Ids and names may come as numbers too. */
export const nameOf = (value: unknown): string =>
  typeof value === 'number' ? String(value) : textOf(value);

/** Providers use different names for the model's reasoning. */
const REASONING_KEYS = [
  'reasoning_content',
  'reasoning',
  'thinking',
  'thinking_content',
  'reasoning_text',
];

export const isThought = ({ type }: Fields) => type === 'thinking' || type === 'reasoning';

/** The text of a message, which may be a string, an object or a list of parts. */
export function pickText(content: unknown): string {
  if (!Array.isArray(content)) return textOf(content) || textOf(fieldsOf(content).text);
  return content
    .map((part) => {
      const fields = fieldsOf(part);
      return textOf(part) || (isThought(fields) ? '' : textOf(fields.text ?? fields.content));
    })
    .join('');
}

export function pickReasoning(message: unknown): string {
  const fields = fieldsOf(message);
  const named = REASONING_KEYS.map((key) => textOf(fields[key])).find(Boolean);
  if (named) return named;
  const details = listOf(fields.reasoning_details).map((one) => {
    const { text, summary, reasoning } = fieldsOf(one);
    return textOf(text) || textOf(summary) || textOf(reasoning);
  });
  const parts = listOf(fields.content)
    .map(fieldsOf)
    .filter(isThought)
    .map(({ thinking, text }) => textOf(thinking) || textOf(text));
  return details.join('') || parts.join('');
}

/** The error text in a server's reply; empty if it reports no error. */
export function errorTextOf(value: unknown): string {
  const { error, message } = fieldsOf(value);
  return textOf(error) || textOf(fieldsOf(error).message) || textOf(message);
}

/** Whether the model stopped because it reached its output limit. */
export function isTruncatedFinish(reason: unknown): boolean {
  const name = textOf(reason).toLowerCase();
  return ['length', 'max_tokens', 'max_output_tokens', 'incomplete'].includes(name);
}

/** Undefined if the text isn't JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
