import type { AiProtocol } from '@vondrel/bridge';
import { append, readText, wholeText } from '../../lib/replyText';
import { isTruncatedFinish, parseJson } from '../protocols/fields';
import { interpretSse, isChatResponse, parseChatResponse } from '../protocols/reply';
import { splitSseBlocks } from '../protocols/sse';
import type { Say } from '../stream';

/** The provider reports an error inside a reply whose status is a success. */
export class ProviderError extends Error {
  constructor(
    message: string,
    readonly status?: number,
  ) {
    super(message);
  }
}

/** The reply doesn't come from a model, so the address is probably wrong. */
export class NoAnswer extends Error {}

/** Reports the answer as it arrives. Resolves to true if the model reached its output limit. */
export async function readStreamed(
  protocol: AiProtocol,
  reply: Response,
  say: Say,
): Promise<boolean> {
  let buffer = '';
  /** The whole text so far, until an event shows that the reply is a stream. */
  let unread: string | undefined = '';
  let finish = '';
  for await (const piece of readText(reply)) {
    if (unread !== undefined) unread = append(unread, piece);
    const { blocks, rest } = splitSseBlocks(append(buffer, piece));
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
  // Some providers send the whole answer at once although we asked for a stream.
  return unread === undefined
    ? isTruncatedFinish(finish)
    : sayWhole(protocol, unread, reply.status, say);
}

/** The same for a reply that isn't streamed. */
export async function readWhole(protocol: AiProtocol, reply: Response, say: Say): Promise<boolean> {
  return sayWhole(protocol, await wholeText(reply), reply.status, say);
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
