/** In characters. No reply that we ask for is longer, but a faulty server may never end its own. */
const LONGEST = 4 * 1024 * 1024;

/** Yields the text as it arrives. The decoder joins characters that arrive in two pieces. */
export async function* readText(reply: Response): AsyncGenerator<string> {
  if (!reply.body) throw new Error('无响应流');
  const decoder = new TextDecoder();
  for await (const piece of reply.body) yield decoder.decode(piece as Uint8Array, { stream: true });
}

/** Appends the next piece of a reply. Throws if that becomes too long. */
export function append(text: string, piece: string, longest = LONGEST): string {
  if (text.length + piece.length > longest) throw new Error('返回的内容过长，已停止接收');
  return text + piece;
}

/** Like `text()` of the reply, but it gives up a reply that is too long. */
export async function wholeText(reply: Response, longest = LONGEST): Promise<string> {
  let text = '';
  if (reply.body) for await (const piece of readText(reply)) text = append(text, piece, longest);
  return text;
}
