/*
 * Sends questions to the online service and reports the events of its reply. The two exported
 * functions choose the call and a `Kind`, and `createServiceStream` does the work for both. Its
 * `send` needs a login and returns a reply that `assertStream` has accepted; `forward` then splits
 * the body into events and returns what `done` carried. A refusal, a timeout or a stream without
 * text becomes a `StreamFailure`.
 */
import { service } from '@vondrel/bridge';
import type { AiEventName, FortuneRequest, RelayRequest, ServiceCall } from '@vondrel/bridge';
import { patientFetch } from '../../lib/patientFetch';
import { append, readText, wholeText } from '../../lib/replyText';
import { logError } from '../../log/logger';
import { apiSseHeaders, apiUrl, cloudFetch } from '../../online/cloudFetch';
import { readLocalUser } from '../../online/localUser';
import { withPresentLogin } from '../../online/presentLogin';
import { friendlyAiErrorText } from '../errorText';
import { fieldsOf, parseJson, textOf } from '../protocols/fields';
import { decodeSseText, splitSseBlocks } from '../protocols/sse';
import { StreamFailure, beginsWithin, startStream } from '../stream';
import type { AiStream, Report, Say } from '../stream';

const OFFICIAL_CONNECT_TIMEOUT_MS = 30_000;
/**
 * `done` and `error` are not in the list because `forward` handles them itself. The elements are
 * `unknown` so that `includes` accepts an event name that isn't an `AiEventName`.
 */
const FORWARDED: readonly unknown[] = ['record_no', 'disclaimer', 'delta'] satisfies AiEventName[];

interface Kind {
  /** Names the question in the message that asks the user to sign in. */
  name: string;
  /** The beginning of log lines. */
  scope: string;
  /** How long the reply may take to begin; absent for no limit. */
  connectMs?: number;
}

/** Sends a question of the study chat to the service. */
export function createOfficialStream(request: RelayRequest, report: Report): AiStream {
  const kind = {
    name: '研习对话',
    scope: '[cloud] ai/chat',
    connectMs: OFFICIAL_CONNECT_TIMEOUT_MS,
  };
  return createServiceStream(service.ai.chat, request, report, kind);
}

/** Asks the service for a whole reading. */
export function createFortuneStream(
  call: ServiceCall<FortuneRequest, never>,
  request: FortuneRequest,
  report: Report,
): AiStream {
  // Without `connectMs`, `sendAs` sets no limit on the wait for the reply.
  return createServiceStream(call, request, report, {
    name: 'AI 解析',
    scope: '[cloud] fortune',
  });
}

function createServiceStream<Input>(
  call: ServiceCall<Input, never>,
  request: Input,
  report: Report,
  { name, scope, connectMs }: Kind,
): AiStream {
  async function send(control: AbortController): Promise<Response> {
    const token = (await readLocalUser())?.token;
    if (!token)
      throw new StreamFailure(
        `未登录：${name}需要登录后使用（请点击左下角菜单底部账号入口登录）。`,
        'not-login',
      );
    // `assertStream` has to run inside the callback, so that a refusal by the service rejects
    // there and `withPresentLogin` sees it. The request must use `present`, which need not be the
    // same as `token`.
    return withPresentLogin(token, async (present) => {
      const reply = await sendAs(present, control);
      await assertStream(reply);
      return reply;
    });
  }

  function sendAs(token: string, control: AbortController): Promise<Response> {
    const init = {
      method: 'POST',
      headers: apiSseHeaders(token),
      body: JSON.stringify(request),
      signal: control.signal,
    };
    const reply = () => cloudFetch(apiUrl(call), init, undefined, patientFetch);
    return connectMs ? beginsWithin(connectMs, control, () => late(connectMs), reply) : reply();
  }

  function late(limitMs: number): Error {
    const why = new Error(`连接超时（${limitMs / 1000}s 内未返回响应头）`);
    logError(`${scope} 连接超时`, `timeout=${limitMs}ms`);
    return new StreamFailure(friendlyAiErrorText(why, { channel: 'official' }));
  }

  return startStream(
    report,
    async (say, control) => forward(await send(control), say),
    (failure) => {
      console.error(`${scope} 流异常`, failure);
      return friendlyAiErrorText(failure, { channel: 'official' });
    },
  );
}

/** The service may also refuse with status 200 and JSON, whose code then gives the reason. */
async function assertStream(reply: Response): Promise<void> {
  const isJson = reply.headers.get('Content-Type')?.startsWith('application/json');
  if (reply.ok && !isJson) return;
  // A body that can't be read counts as empty, so that a failure status is still reported.
  const { msg, code } = fieldsOf(parseJson(await wholeText(reply).catch(() => '')));
  const upstreamMessage = textOf(msg);
  // Under a success status the code in the JSON takes over: 200 with code 401 gives 401, and a
  // code that is missing or no number gives undefined. A failure status such as 503 stays as it
  // is.
  const status = reply.ok ? Number(code) || undefined : reply.status;
  throw new StreamFailure(
    friendlyAiErrorText(upstreamMessage || `HTTP ${status}`, {
      channel: 'official',
      status,
      upstreamMessage,
    }),
  );
}

/** Reports the service's events and returns the data of the `done` event. */
async function forward(reply: Response, say: Say): Promise<string> {
  // Holds the block that is still incomplete at the end of a piece, until the next piece continues
  // it.
  let buffer = '';
  let hasText = false;
  for await (const piece of readText(reply)) {
    const { blocks, rest } = splitSseBlocks(append(buffer, piece));
    buffer = rest;
    for (const { event, data } of blocks) {
      const text = decodeSseText(data);
      // Ends the reading whatever may still follow, and needs no earlier `delta`.
      if (event === 'done') return text;
      if (event === 'error') throw new StreamFailure(text);
      if (!FORWARDED.includes(event)) continue;
      hasText ||= event === 'delta';
      say(event as AiEventName, text);
    }
  }
  // The stream has ended without `done`. If only `record_no` arrived, there is no answer and the
  // question fails; after a `delta` the text so far stands and the result is empty.
  if (!hasText) throw new StreamFailure('服务未返回内容（可能被网络或网关中断），请重试');
  return '';
}
