type Fields = Record<string, unknown>;

/** Fields of anything that a server may have sent; a value that has none gives an empty record. */
export const fieldsOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {};

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
/** Ids and names may come as numbers too. */
export const nameOf = (value: unknown): string =>
  typeof value === 'number' ? String(value) : textOf(value);

/** Providers have not agreed on a name for what a model thinks. */
const REASONING_KEYS = [
  'reasoning_content',
  'reasoning',
  'thinking',
  'thinking_content',
  'reasoning_text',
];

export const isThought = ({ type }: Fields) => type === 'thinking' || type === 'reasoning';

/** The answer's text in a message, whichever shape the provider gives it. */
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

/** What a server says of its own failure; empty for anything else. */
export function errorTextOf(value: unknown): string {
  const { error, message } = fieldsOf(value);
  return textOf(error) || textOf(fieldsOf(error).message) || textOf(message);
}

/** Whether the model stopped because it had no room left. */
export function isTruncatedFinish(reason: unknown): boolean {
  const name = textOf(reason).toLowerCase();
  return ['length', 'max_tokens', 'max_output_tokens', 'incomplete'].includes(name);
}

/** No value for what is not JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
