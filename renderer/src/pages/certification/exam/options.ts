export const letterOf = (position: number): string => String.fromCharCode(65 + position);

const LETTER = /^([A-Z])[.、]\s*/;

/** Examiners write a letter before some options; the badge beside the text shows it already. */
const withoutBadge = (text: string, position: number) =>
  LETTER.exec(text)?.[1] === letterOf(position) ? text.replace(LETTER, '') : text;

/** The options of a question: a JSON list, a JSON object by letters, or one a line. */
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
