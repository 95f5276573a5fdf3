import type { AiProtocol, AiProvider, OkResult } from '@vondrel/bridge';
import { patientFetch } from '../../lib/patientFetch';
import { noAnswer } from '../config/fetchModels';
import { initialCompat } from '../protocols/compat';
import { errorTextOf, parseJson } from '../protocols/fields';
import { isChatResponse } from '../protocols/reply';
import { authHeaders, buildChatBody, chatEndpoint } from '../protocols/request';
import { splitSseBlocks } from '../protocols/sse';

const TIMEOUT_MS = 10_000;
const ANSWER_TOKENS = 16;
export const EXCERPT = 200;

/** One tiny question, to see whether address, key and model are right; never fails. */
export async function probeByokConnection(
  { baseUrl, protocol }: AiProvider,
  modelId: string,
  key: string | null,
): Promise<OkResult> {
  const control = new AbortController();
  const timer = setTimeout(() => control.abort(noAnswer(TIMEOUT_MS)), TIMEOUT_MS);
  try {
    const reply = await patientFetch(chatEndpoint(baseUrl, protocol), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...authHeaders(protocol, key) },
      body: JSON.stringify(buildProbeBody(protocol, modelId)),
      signal: control.signal,
    });
    const text = await reply.text();
    const json = parseJson(text);
    if (!reply.ok) {
      const error = errorTextOf(json) || text.slice(0, EXCERPT) || `HTTP ${reply.status}`;
      return { ok: false, error };
    }
    // A web page is accepted too, but it is no model.
    if (isChatResponse(protocol, json) || splitSseBlocks(text).blocks.length > 0)
      return { ok: true };
    return { ok: false, error: '该地址返回的不是模型的回答，请检查「API 地址」' };
  } catch (error) {
    return { ok: false, error: String(Object(error).message) };
  } finally {
    clearTimeout(timer);
    control.abort();
  }
}

function buildProbeBody(protocol: AiProtocol, model: string): object {
  return buildChatBody(
    protocol,
    { model, messages: [{ role: 'user', content: 'ping' }], maxTokens: ANSWER_TOKENS },
    { ...initialCompat(protocol, ANSWER_TOKENS), stream: false },
  );
}
