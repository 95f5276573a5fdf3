import type { AiProtocol, ChatMessage } from '@vondrel/bridge';
import { withoutSlashes } from '../config/normalize';
import type { ByokCompat } from './compat';

const ANTHROPIC_VERSION = '2023-06-01';
const DEFAULT_TEMPERATURE = 0.7;

export interface ByokChatRequest {
  model: string;
  messages: ChatMessage[];
  /** The model's own output limit. */
  maxTokens?: number;
  temperature?: number;
}

export function chatEndpoint(baseUrl: string, protocol: AiProtocol): string {
  const base = withoutSlashes(baseUrl);
  if (protocol === 'openai-completions') return `${base}/chat/completions`;
  if (protocol === 'openai-responses') return `${base}/responses`;
  return `${versionedRoot(base)}/messages`;
}

const versionedRoot = (base: string) => (/\/v1$/i.test(base) ? base : `${base}/v1`);

/** Without a key a provider on the user's own computer still answers. */
export function authHeaders(
  protocol: AiProtocol,
  given: string | null | undefined,
): Record<string, string> {
  const key = given?.trim();
  if (key && /[^!-~]/.test(key)) throw new Error('API Key 含有不能发送的字符，请重新填写');
  const bearer: Record<string, string> = key ? { Authorization: `Bearer ${key}` } : {};
  if (protocol !== 'anthropic-messages') return bearer;
  return { ...(key && { 'x-api-key': key }), ...bearer, 'anthropic-version': ANTHROPIC_VERSION };
}

export function modelsRequest(
  baseUrl: string,
  protocol: AiProtocol,
  key: string | null | undefined,
): { url: string; headers: Record<string, string> } {
  const base = withoutSlashes(baseUrl);
  const url =
    protocol === 'anthropic-messages'
      ? `${versionedRoot(base)}/models?limit=1000`
      : `${base}/models`;
  return { url, headers: authHeaders(protocol, key) };
}

/** Two of the protocols take the system's instructions apart from the conversation. */
function splitSystem(messages: readonly ChatMessage[]): {
  system: string;
  rest: ChatMessage[];
} {
  const system: string[] = [];
  const rest: ChatMessage[] = [];
  for (const message of messages) {
    if (!message) continue;
    const content = String(message.content ?? '');
    if (message.role !== 'system')
      rest.push({ role: message.role === 'assistant' ? 'assistant' : 'user', content });
    else if (content) system.push(content);
  }
  return { system: system.join('\n\n'), rest };
}

/** The messages protocol wants the roles to alternate, the user's first. */
function normalizeAnthropicMessages(messages: readonly ChatMessage[]): ChatMessage[] {
  const merged: ChatMessage[] = [];
  for (const message of splitSystem(messages).rest) {
    const last = merged.at(-1);
    if (last?.role === message.role) last.content += `\n\n${message.content}`;
    else merged.push({ ...message });
  }
  if (merged.length === 0) return [{ role: 'user', content: '（继续）' }];
  if (merged[0]!.role !== 'user') merged.unshift({ role: 'user', content: '（继续上文）' });
  return merged;
}

export function buildChatBody(
  protocol: AiProtocol,
  { model, messages, maxTokens, temperature = DEFAULT_TEMPERATURE }: ByokChatRequest,
  { dropTemperature, maxTokensKey, fallbackMaxTokens, stream }: ByokCompat,
): object {
  const budget = maxTokens && maxTokens > 0 ? maxTokens : fallbackMaxTokens;
  return {
    model,
    stream,
    ...(!dropTemperature && { temperature }),
    ...conversationOf(protocol, messages),
    ...(maxTokensKey && budget > 0 && { [maxTokensKey]: budget }),
  };
}

function conversationOf(protocol: AiProtocol, messages: ChatMessage[]): object {
  if (protocol === 'openai-completions') return { messages };
  const { system, rest } = splitSystem(messages);
  if (protocol === 'openai-responses')
    return { ...(system && { instructions: system }), input: rest };
  return { messages: normalizeAnthropicMessages(messages), ...(system && { system }) };
}
