export const letterOf = (position: number): string => String.fromCharCode(65 + position);

const LETTER = /^([A-Z])[.、]\s*/;

/** Some options start with their letter, which the badge beside the text shows already. */
const withoutBadge = (text: string, position: number) =>
  LETTER.exec(text)?.[1] === letterOf(position) ? text.replace(LETTER, '') : text;

/**
 * The options of a question, from a JSON list, a JSON object by letters, or a text with one a line.
 */
export function readOptions(text = ''): string[] {
  const parsed = parse(text);
  if (Array.isArray(parsed)) return parsed.map((option) => String(option).replace(LETTER, ''));
  const options = parsed
    ? Object.entries(parsed).map(([key, value]) => `${key}. ${String(value).replace(LETTER, '')}`)
    : text.split(/\r?\n/).filter((line) => line.trim());
  return options.map(withoutBadge);
}

function parse(text: string): object | null {
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' ? value : null;
  } catch {
    return null;
  }
}
