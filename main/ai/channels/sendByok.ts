import type { AiProtocol } from '@vondrel/bridge';
import { patientFetch } from '../../lib/patientFetch';
import { wholeText } from '../../lib/replyText';
import { compatDesc, initialCompat, nextCompat } from '../protocols/compat';
import type { ByokCompat } from '../protocols/compat';
import { authHeaders, buildChatBody } from '../protocols/request';
import type { ByokChatRequest } from '../protocols/request';
import { hideKey } from './hideKey';

const ATTEMPTS = 3;
/** Status codes that may mean that the provider refuses a parameter. */
const ABOUT_PARAMETERS = [400, 422];

export interface ByokSending extends ByokChatRequest {
  key: string | null;
  signal: AbortSignal;
}

export interface ByokReplied {
  res: Response;
  /** How the request was adapted to get this reply. */
  compat: ByokCompat;
  /** The text of a refusal; empty if the request was accepted. */
  errText: string;
}

/** Sends a question. If the provider refuses a parameter, sends it again with that one changed. */
export async function sendByok(
  url: string,
  protocol: AiProtocol,
  { key, signal, ...request }: ByokSending,
): Promise<ByokReplied> {
  let compat = initialCompat(protocol, request.maxTokens);
  for (let attempt = 1; ; attempt++) {
    const headers = {
      'Content-Type': 'application/json',
      ...authHeaders(protocol, key),
      Accept: compat.stream ? 'text/event-stream' : 'application/json',
    };
    const body = JSON.stringify(buildChatBody(protocol, request, compat));
    const res = await patientFetch(url, { method: 'POST', headers, body, signal });
    if (res.ok) return { res, compat, errText: '' };
    const errText = hideKey(await wholeText(res).catch(() => ''), key);
    signal.throwIfAborted();
    const next = ABOUT_PARAMETERS.includes(res.status) && nextCompat(errText, compat, protocol);
    if (!next || attempt === ATTEMPTS) return { res, compat, errText };
    console.warn(
      `[channelManager] 厂商不接受当前参数（HTTP ${res.status}），按兼容模式重试：${compatDesc(next)}`,
    );
    compat = next;
  }
}
