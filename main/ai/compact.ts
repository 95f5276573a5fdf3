/*
 * Turns a conversation into a summary by sending it as an ordinary question and gathering the
 * pieces of the answer. The inner function throws on failure or delay; the outer one turns that
 * into a logged, readable error, so that its caller gets a result either way.
 */
import type { ChatMessage, OkResult, RelayRequest } from '@vondrel/bridge';
import { logProblem } from '../log/logger';
import { createAiRelayStreamWithChannel } from './chat';
import { friendlyAiErrorText } from './errorText';
import { routeOf } from './route';

const DEFAULT_TIMEOUT_MS = 60_000;
/** Low, so that the summary adds nothing to what was said. */
const TEMPERATURE = 0.2;

/** Summarises a conversation over the channel that the user has chosen. */
export async function compact({
  messages,
  temperature = TEMPERATURE,
}: {
  messages: ChatMessage[];
  temperature?: number;
}): Promise<OkResult<{ text: string }>> {
  // Without a request, the route follows the settings alone.
  const route = routeOf();
  const { channel, providerId, modelId, providerName } = route;
  try {
    const text = await compactChat({
      scene: 'study_interpret',
      channel,
      providerId,
      modelId,
      messages,
      options: { temperature },
    });
    return { ok: true, text };
  } catch (failure) {
    const error = friendlyAiErrorText(failure, route);
    logProblem('AI 压缩失败', error, { channel, provider: providerName, model: modelId });
    return { ok: false, error };
  }
}

/** Collects an answer that no page shows. */
async function compactChat(request: RelayRequest, timeoutMs = DEFAULT_TIMEOUT_MS): Promise<string> {
  let text = '';
  // After `cancel`, `done` reports only a cancelled stream. This flag tells that the time limit
  // was the cause.
  let isLate = false;
  const stream = createAiRelayStreamWithChannel(request, ({ name, data }) => {
    if (name === 'delta') text += data;
  });
  const timer = setTimeout(() => {
    isLate = true;
    stream.cancel();
  }, timeoutMs);
  const { ok, error } = await stream.done;
  clearTimeout(timer);
  // An answer that was completed counts, even if the timer fired at the last moment.
  if (ok) return text;
  throw new Error(isLate ? '摘要生成超时' : error || '摘要生成失败');
}
