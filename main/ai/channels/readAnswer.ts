import type { AiProtocol } from '@vondrel/bridge';
import { isTruncatedFinish, parseJson } from '../protocols/fields';
import { interpretSse, isChatResponse, parseChatResponse } from '../protocols/reply';
import { readText, splitSseBlocks } from '../protocols/sse';
import type { Say } from '../stream';

/** The provider tells of its own failure in a reply that began well. */
export class ProviderError extends Error {
  constructor(
    message: string,
    readonly status?: number,
  ) {
    super(message);
  }
}

/** The address answers, but not with an answer. */
export class NoAnswer extends Error {}

/** Says what comes, and answers whether the model had no room left. */
export async function readStreamed(
  protocol: AiProtocol,
  reply: Response,
  say: Say,
): Promise<boolean> {
  let buffer = '';
  /** All text, until it proves to be a stream. */
  let unread: string | undefined = '';
  let finish = '';
  for await (const piece of readText(reply)) {
    if (unread !== undefined) unread += piece;
    const { blocks, rest } = splitSseBlocks(buffer + piece);
    buffer = rest;
    for (const block of blocks) {
      const step = interpretSse(protocol, block);
      if (step || parseJson(block.data) !== undefined) unread = undefined;
      if (!step) continue;
      if (step.reasoning) say('reasoning', step.reasoning);
      if (step.text) say('delta', step.text);
      finish = step.finish ?? finish;
      if (step.error) throw new ProviderError(step.error);
      if (step.done) return isTruncatedFinish(finish);
    }
  }
  // Some send everything at once, although they were asked for a stream.
  return unread === undefined
    ? isTruncatedFinish(finish)
    : sayWhole(protocol, unread, reply.status, say);
}

/** The same for a reply that was asked for in one piece. */
export async function readWhole(protocol: AiProtocol, reply: Response, say: Say): Promise<boolean> {
  return sayWhole(protocol, await reply.text(), reply.status, say);
}

function sayWhole(protocol: AiProtocol, body: string, status: number, say: Say): boolean {
  const json = parseJson(body);
  if (!isChatResponse(protocol, json)) throw new NoAnswer(body);
  const { text, reasoning, truncated, error } = parseChatResponse(protocol, json);
  if (error) throw new ProviderError(error, status);
  if (reasoning) say('reasoning', reasoning);
  if (text) say('delta', text);
  return truncated;
}
