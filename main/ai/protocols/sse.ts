/** One event of a stream as the server wrote it. */
export interface SseBlock {
  event?: string;
  data: string;
}

const BLANK_LINE = /\r?\n\r?\n/;

/** Splits off the complete events. `rest` is the beginning of an event that is still arriving. */
export function splitSseBlocks(buffer: string): { blocks: SseBlock[]; rest: string } {
  const raw = buffer.split(BLANK_LINE);
  const rest = raw.pop() ?? '';
  return { blocks: raw.map(parseSseBlock).filter((block) => block !== undefined), rest };
}

/** Undefined for a block without data, such as the comments that keep a connection open. */
function parseSseBlock(raw: string): SseBlock | undefined {
  let event: string | undefined;
  const data: string[] = [];
  for (const line of raw.split(/\r?\n/)) {
    if (line.startsWith('event:')) event = line.slice('event:'.length).trim();
    else if (line.startsWith('data:')) data.push(line.slice('data:'.length).replace(/^ /, ''));
  }
  if (data.length === 0) return undefined;
  return { ...(event !== undefined && { event }), data: data.join('\n') };
}

const ESCAPED: Record<string, string> = { r: '\r', n: '\n', '\\': '\\' };

/** The online service escapes line breaks and backslashes; this restores them. */
export function decodeSseText(text: string): string {
  // Replaced in one pass, because an `n` after an escaped backslash is no line break.
  return text.replace(/\\([rn\\])/g, (_, mark: string) => ESCAPED[mark]!);
}
