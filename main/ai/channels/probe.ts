/*
 * Tests a provider's settings with one small question. `probeByokConnection` asks for a reply that
 * isn't streamed and reads it whole, and `refusalOf` decides from status and text whether a model
 * has answered. Network failures and the timeout end up in the `error` of the result, too.
 */
import type { AiProtocol, AiProvider, OkResult } from '@vondrel/bridge';
import { patientFetch } from '../../lib/patientFetch';
import { wholeText } from '../../lib/replyText';
import { noAnswer } from '../config/fetchModels';
import { initialCompat } from '../protocols/compat';
import { errorTextOf, parseJson } from '../protocols/fields';
import { isChatResponse, isWebPage } from '../protocols/reply';
import { authHeaders, buildChatBody, chatEndpoint } from '../protocols/request';
import { splitSseBlocks } from '../protocols/sse';
import { hideKey } from './hideKey';

const TIMEOUT_MS = 10_000;
const ANSWER_TOKENS = 16;
export const EXCERPT = 200;

/** Sends a tiny question to test address, key and model. Never throws. */
export async function probeByokConnection(
  { baseUrl, protocol }: AiProvider,
  modelId: string,
  key: string | null,
): Promise<OkResult> {
  const control = new AbortController();
  // Covers the reading of the body as well, since the timer is cleared only at the end.
  const timer = setTimeout(() => control.abort(noAnswer(TIMEOUT_MS)), TIMEOUT_MS);
  try {
    const reply = await patientFetch(chatEndpoint(baseUrl, protocol), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...authHeaders(protocol, key) },
      body: JSON.stringify(buildProbeBody(protocol, modelId)),
      signal: control.signal,
    });
    // The key is hidden before `refusalOf` cuts the text to `EXCERPT`, as a key cut in two would
    // no longer be found.
    const error = refusalOf(protocol, reply, hideKey(await wholeText(reply), key));
    return error ? { ok: false, error } : { ok: true };
  } catch (error) {
    // `Object` keeps this line from throwing even if the thrown value is null.
    return { ok: false, error: hideKey(String(Object(error).message), key) };
  } finally {
    clearTimeout(timer);
    control.abort();
  }
}

/**
 * Returns why this reply is no answer of a model, or an empty text. Some providers refuse with
 * status 200, and a web page means that the address is wrong.
 */
function refusalOf(protocol: AiProtocol, { ok, status }: Response, text: string): string {
  const json = parseJson(text);
  const error = errorTextOf(json);
  if (error) return error;
  // A web page with status 404 passes this line and gets the hint at the address below, instead of
  // a piece of HTML.
  if (!ok && !isWebPage(text)) return text.slice(0, EXCERPT) || `HTTP ${status}`;
  // Events count as an answer too, in case a provider streams although the body says `stream:
  // false`.
  const isAnswer = isChatResponse(protocol, json) || splitSseBlocks(text).blocks.length > 0;
  if (ok && isAnswer) return '';
  return `该地址返回的不是模型的回答（HTTP ${status}），请检查「API 地址」`;
}

function buildProbeBody(protocol: AiProtocol, model: string): object {
  return buildChatBody(
    protocol,
    { model, messages: [{ role: 'user', content: 'ping' }], maxTokens: ANSWER_TOKENS },
    { ...initialCompat(protocol, ANSWER_TOKENS), stream: false },
  );
}
