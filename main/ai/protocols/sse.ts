/** One event of a stream as the server wrote it. */
export interface SseBlock {
  event?: string;
  data: string;
}

const BLANK_LINE = /\r?\n\r?\n/;

/** The complete events of the text so far, and what is left for the next piece. */
export function splitSseBlocks(buffer: string): { blocks: SseBlock[]; rest: string } {
  const raw = buffer.split(BLANK_LINE);
  const rest = raw.pop() ?? '';
  return { blocks: raw.map(parseSseBlock).filter((block) => block !== undefined), rest };
}

/** No value for a block without data, such as the comments that keep a connection open. */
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

/** The online service writes line breaks and backslashes of its texts in this form. */
export function decodeSseText(text: string): string {
  // In one go: what follows an escaped backslash is no line break.
  return text.replace(/\\([rn\\])/g, (_, mark: string) => ESCAPED[mark]!);
}

/** The text of a reply as it comes; a character may arrive in two pieces. */
export async function* readText(reply: Response): AsyncGenerator<string> {
  if (!reply.body) throw new Error('无响应流');
  const decoder = new TextDecoder();
  for await (const piece of reply.body) yield decoder.decode(piece as Uint8Array, { stream: true });
}
