/*
 * Builds the address, headers and body of requests to a provider. Each part combines the user's
 * settings with the `PROTOCOLS` entry, and `ByokCompat` decides which optional fields the body
 * carries.
 */
import type { AiProtocol, ChatMessage } from '@vondrel/bridge';
import { withoutSlashes } from '../config/normalize';
import type { ByokCompat } from './compat';
import { PROTOCOLS } from './protocols';

const DEFAULT_TEMPERATURE = 0.7;

export interface ByokChatRequest {
  model: string;
  messages: ChatMessage[];
  /** The model's own output limit. */
  maxTokens?: number;
  temperature?: number;
}

export function chatEndpoint(baseUrl: string, protocol: AiProtocol): string {
  const { root, chatPath } = PROTOCOLS[protocol];
  return root(withoutSlashes(baseUrl)) + chatPath;
}

/** The key may be missing: a model server on the user's own computer needs none. */
export function authHeaders(
  protocol: AiProtocol,
  given: string | null | undefined,
): Record<string, string> {
  const key = given?.trim();
  // Allows only visible ASCII, so a space inside the key fails too, while spaces around it were
  // trimmed.
  if (key && /[^!-~]/.test(key)) throw new Error('API Key 含有不能发送的字符，请重新填写');
  // A blank key sends no `Authorization`. The protocol's own headers come last and replace any of
  // the same name.
  return { ...(key && { Authorization: `Bearer ${key}` }), ...PROTOCOLS[protocol].headers?.(key) };
}

export function modelsRequest(
  baseUrl: string,
  protocol: AiProtocol,
  key: string | null | undefined,
): { url: string; headers: Record<string, string> } {
  const { root, modelsPath } = PROTOCOLS[protocol];
  const url = root(withoutSlashes(baseUrl)) + modelsPath;
  return { url, headers: authHeaders(protocol, key) };
}

export function buildChatBody(
  protocol: AiProtocol,
  { model, messages, maxTokens, temperature = DEFAULT_TEMPERATURE }: ByokChatRequest,
  { dropTemperature, maxTokensKey, fallbackMaxTokens, stream }: ByokCompat,
): object {
  // A `maxTokens` of 0 or less counts as missing. If the fallback is not above 0 either, the body
  // has no limit.
  const budget = maxTokens && maxTokens > 0 ? maxTokens : fallbackMaxTokens;
  return {
    model,
    stream,
    ...(!dropTemperature && { temperature }),
    ...PROTOCOLS[protocol].conversation(messages),
    ...(maxTokensKey && budget > 0 && { [maxTokensKey]: budget }),
  };
}
