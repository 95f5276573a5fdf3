import type { AiProtocol } from '@vondrel/bridge';

const FALLBACK_MAX_TOKENS = 8192;

/** How far one request has been adapted to what its provider accepts. */
export interface ByokCompat {
  dropTemperature: boolean;
  /** The field that carries the output limit; without one no limit is sent. */
  maxTokensKey: 'max_tokens' | 'max_completion_tokens' | 'max_output_tokens' | undefined;
  /** Sent when the model has no limit of its own; 0 means none. */
  fallbackMaxTokens: number;
  /** False asks for one whole reply. */
  stream: boolean;
}

/** Only the messages protocol demands a limit. */
export function initialCompat(protocol: AiProtocol, maxTokens: number | undefined): ByokCompat {
  const first = { dropTemperature: false, fallbackMaxTokens: 0, stream: true };
  if (protocol === 'anthropic-messages') {
    const fallbackMaxTokens = maxTokens ? 0 : FALLBACK_MAX_TOKENS;
    return { ...first, maxTokensKey: 'max_tokens', fallbackMaxTokens };
  }
  const key = protocol === 'openai-responses' ? 'max_output_tokens' : 'max_tokens';
  return { ...first, maxTokensKey: maxTokens ? key : undefined };
}

const UNSUPPORTED =
  /unsupported|not support|does\s?n[o']?t support|unrecognized|unknown parameter|invalid[_ ]request|不支持|无法识别|参数错误/;
const ONLY_DEFAULT = /only the default|default \(1\)|仅支持默认/;
const DEMANDED = /required|must be provided|missing|必填|不能为空/;

/** What to try after a refusal with this text: one change, or nothing when no rule knows better. */
export function nextCompat(
  refusal: string,
  compat: ByokCompat,
  protocol: AiProtocol,
): ByokCompat | undefined {
  const text = refusal.toLowerCase();
  const isUnsupported = UNSUPPORTED.test(text);
  const { dropTemperature, maxTokensKey, fallbackMaxTokens, stream } = compat;

  if (
    !dropTemperature &&
    text.includes('temperature') &&
    (isUnsupported || ONLY_DEFAULT.test(text))
  )
    return { ...compat, dropTemperature: true };
  if (
    protocol === 'openai-completions' &&
    maxTokensKey === 'max_tokens' &&
    text.includes('max_completion_tokens')
  )
    return { ...compat, maxTokensKey: 'max_completion_tokens' };
  if (maxTokensKey === 'max_output_tokens' && isUnsupported && text.includes(maxTokensKey))
    return { ...compat, maxTokensKey: undefined };
  if (!maxTokensKey && !fallbackMaxTokens && text.includes('max_tokens') && DEMANDED.test(text)) {
    const key = protocol === 'openai-responses' ? 'max_output_tokens' : 'max_tokens';
    return { ...compat, maxTokensKey: key, fallbackMaxTokens: FALLBACK_MAX_TOKENS };
  }
  if (stream && isUnsupported && text.includes('stream')) return { ...compat, stream: false };
  return undefined;
}

/** For the log. */
export function compatDesc(compat: ByokCompat): string {
  const { dropTemperature, maxTokensKey, fallbackMaxTokens, stream } = compat;
  const changes = [
    dropTemperature && '去掉 temperature',
    maxTokensKey === 'max_completion_tokens' && 'max_tokens → max_completion_tokens',
    maxTokensKey && fallbackMaxTokens > 0 && `补 ${maxTokensKey}=${fallbackMaxTokens}`,
    !stream && 'stream=false（该端点不支持流式）',
  ];
  return changes.filter(Boolean).join('、') || '无';
}
