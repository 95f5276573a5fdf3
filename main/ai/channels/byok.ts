/*
 * Turns a question into a request to the user's own provider, and the reply into reported events.
 * `createByokStream` first checks the target, the key and the agreement to the address; only then
 * does `startStream` get the callback that sends the question, waits for the reply and reads it.
 * Errors thrown on the way go back to `startStream`, which has `explain` to put them into words.
 * The key is hidden in the answer and in failures before they are passed on.
 */
import type { RelayRequest } from '@vondrel/bridge';
import { logError } from '../../log/logger';
import { isAgreed } from '../config/addresses';
import { loadKey } from '../config/keys';
import { loadAiConfig } from '../config/store';
import { resolveByokTarget } from '../config/target';
import type { ResolvedTarget } from '../config/target';
import { friendlyAiErrorText } from '../errorText';
import { buildByokMessages } from '../prompt/messages';
import { compatDesc } from '../protocols/compat';
import { fieldsOf, parseJson, textOf } from '../protocols/fields';
import { isWebPage } from '../protocols/reply';
import { chatEndpoint } from '../protocols/request';
import { StreamFailure, beginsWithin, refusedStream, startStream } from '../stream';
import type { AiStream, Report, Say } from '../stream';
import { EXCERPT } from './probe';
import { NoAnswer, ProviderError, readStreamed, readWhole } from './readAnswer';
import { hideKey, hideKeyIn } from './hideKey';
import { sendByok } from './sendByok';
import type { ByokReplied } from './sendByok';

/** An ordinary web server refuses a question with these status codes: the address is wrong. */
const REFUSES_QUESTIONS = [400, 405, 501];

/** Asks the provider that the user has set up, with the user's own key. */
export function createByokStream(request: RelayRequest, report: Report): AiStream {
  // A question that fails one of the three checks gets a refused stream instead of an exception,
  // so the caller has an `AiStream` to handle either way.
  const target = resolveByokTarget(loadAiConfig(), request);
  if (target.error !== undefined)
    return refusedStream(report, new StreamFailure(target.error, 'bad-byok-target'));
  const { provider, contextWindow } = target;
  // May be missing: a provider without `requiresKey` is asked without one.
  const key = loadKey(provider.id);
  if (!key && provider.requiresKey)
    return refusedStream(
      report,
      new StreamFailure(
        `厂商「${provider.name}」未配置 API Key，请在「设置 → AI 通道 → API Key」填写后重试`,
        'no-key',
      ),
    );
  // Has to stay ahead of `startStream`, whose callback sends the question and the key to
  // `baseUrl`.
  if (!isAgreed(provider))
    return refusedStream(
      report,
      new StreamFailure(
        `提问没有发出：你还没有同意「${provider.name}」的地址 ${provider.baseUrl}。请再发送一次，或到「设置 → AI 通道」核对`,
        'not-agreed',
      ),
    );
  const { messages, sentBooks } = buildByokMessages(request, contextWindow);
  const { protocol, baseUrl } = provider;

  const stream = startStream(
    report,
    async (say, control) => {
      const replied = await beginsWithin(
        target.timeoutMs,
        control,
        () => late(target),
        () =>
          sendByok(chatEndpoint(baseUrl, protocol), protocol, {
            model: target.modelId,
            messages,
            key,
            maxTokens: target.maxTokens,
            temperature: request.options?.temperature,
            signal: control.signal,
          }),
      );
      const { res, compat } = replied;
      if (compatDesc(compat) !== '无')
        console.info(`[channelManager] 本次按厂商兼容模式调整了请求参数：${compatDesc(compat)}`);
      if (!res.ok) throw refused(target, replied);
      // `compat` comes with the reply because `sendByok` may have adjusted the request, so it
      // tells whether a stream was asked for in the end.
      const read = compat.stream ? readStreamed : readWhole;
      // Some providers quote the key in an ordinary answer, which is stored in the chat.
      const sayHidden: Say = (name, text) => say(name, hideKey(text, key));
      return (await read(protocol, res, sayHidden)) ? 'truncated' : '';
    },
    (failure) => explain(hideKeyIn(failure, key), target),
  );
  return { ...stream, sentBooks };
}

const contextOf = ({ provider: { name, baseUrl }, modelId }: ResolvedTarget) => ({
  channel: 'byok' as const,
  providerName: name,
  modelId,
  baseUrl,
});

function late({ provider: { id, name, baseUrl }, timeoutMs }: ResolvedTarget): Error {
  logError('[channelManager] BYOK 连接超时', `${id} ${baseUrl} timeout=${timeoutMs}ms`);
  return new StreamFailure(
    `连接「${name}」超时（${timeoutMs / 1000}s 内未返回响应头）：请检查接口地址/网络，或改用官方通道`,
  );
}

/**
 * Chooses the error for a reply with a failure status. A 405 with a web page becomes `NoAnswer`,
 * which `explain` logs and answers with a hint at the address; a 404 with the same page isn't in
 * the list and is treated as the provider's own error.
 */
function refused(target: ResolvedTarget, { res, compat, errText }: ByokReplied): Error {
  const { status } = res;
  if (REFUSES_QUESTIONS.includes(status) && isWebPage(errText))
    return new NoAnswer(`HTTP ${status}`);
  // From {"error":{"message":"busy"}} this takes `busy`, and from a body that isn't JSON the text
  // itself. If that is empty, the status stands in for it, such as `HTTP 503`.
  const json = parseJson(errText);
  // Some providers quote the whole question. Only the beginning may get into the log.
  const upstreamMessage = (
    json === undefined ? errText : textOf(fieldsOf(fieldsOf(json).error).message)
  ).slice(0, EXCERPT);
  logError(
    '[channelManager] BYOK 接口错误',
    `${target.provider.id} HTTP ${status} ${upstreamMessage}`,
  );
  console.warn(`[channelManager] 兼容调整后仍失败：${compatDesc(compat)}`);
  const context = { ...contextOf(target), status, upstreamMessage };
  return new StreamFailure(friendlyAiErrorText(upstreamMessage || `HTTP ${status}`, context));
}

/**
 * Logs a failure and puts it into words for the user. It must get the failure after `hideKeyIn`,
 * because the message or the whole error goes to the log.
 */
function explain(failure: unknown, target: ResolvedTarget): string {
  const { id, name, baseUrl } = target.provider;
  if (failure instanceof NoAnswer) {
    logError(
      '[channelManager] BYOK 接口错误',
      `${id} ${baseUrl} ${failure.message.slice(0, EXCERPT)}`,
    );
    return `「${name}」的地址返回的不是模型的回答：请到「设置 → AI 通道」检查「API 地址」（${baseUrl}）`;
  }
  // The status is known only if the error came in a whole body. One that `readStreamed` finds in
  // an event has none, so `status` is then undefined.
  if (failure instanceof ProviderError) {
    const { status } = failure;
    const message = failure.message.slice(0, EXCERPT);
    logError('[channelManager] BYOK 流内错误', `${id} ${message}`);
    const context = { ...contextOf(target), status, upstreamMessage: message };
    return friendlyAiErrorText(message, context);
  }
  console.error('[channelManager] BYOK 流异常', failure);
  return friendlyAiErrorText(failure, contextOf(target));
}
