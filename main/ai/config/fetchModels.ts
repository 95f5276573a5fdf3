/*
 * Fetches the models that a provider offers, from an address that may still be only typed in. The
 * address is normalised and checked before anything is sent, and one timer covers both the request
 * and the reading of its reply. Failures come back as a result with a message.
 */
import type { AiModel, OkResult } from '@vondrel/bridge';
import { isWebAddress } from '@vondrel/bridge';
import { patientFetch } from '../../lib/patientFetch';
import { wholeText } from '../../lib/replyText';
import { hideKey } from '../channels/hideKey';
import { modelsRequest } from '../protocols/request';
import { parseModelList } from '../protocols/reply';
import { normalizeBaseUrl, normalizeProtocol } from './normalize';

const TIMEOUT_MS = 10_000;

/** Asks a provider for its list of models; stores nothing. */
export async function fetchProviderModels(
  baseUrl: string,
  apiKey?: string | null,
  protocol?: string,
): Promise<OkResult<{ models: AiModel[] }>> {
  const base = normalizeBaseUrl(baseUrl);
  if (!isWebAddress(base))
    return { ok: false, error: '请先填「API 地址」（需 http:// 或 https:// 开头）' };
  const control = new AbortController();
  // The error given here as the reason for the abort is the one that the `catch` below is meant to
  // show.
  const timer = setTimeout(() => control.abort(noAnswer(TIMEOUT_MS)), TIMEOUT_MS);
  try {
    const { url, headers } = modelsRequest(base, normalizeProtocol(protocol), apiKey);
    const reply = await patientFetch(url, { headers, signal: control.signal });
    if (!reply.ok) return { ok: false, error: `HTTP ${reply.status}` };
    const models = parseModelList(JSON.parse(await wholeText(reply)));
    return models.length > 0 ? { ok: true, models } : { ok: false, error: '端点未返回模型列表' };
  } catch (error) {
    // A reply that isn't JSON makes `JSON.parse` throw a `SyntaxError`. `Object` allows for a
    // thrown value that is null.
    const message = error instanceof SyntaxError ? '端点返回的不是模型列表' : Object(error).message;
    return { ok: false, error: hideKey(String(message), apiKey) };
  } finally {
    clearTimeout(timer);
    // Drops the body of a refused reply, which was never read. After a complete reply this changes
    // nothing.
    control.abort();
  }
}

export const noAnswer = (limitMs: number) => new Error(`连接超时（${limitMs / 1000}s 内没有响应）`);
