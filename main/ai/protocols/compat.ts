import type { AiProtocol } from '@vondrel/bridge';
import type { Protocol } from './protocol';
import { PROTOCOLS } from './protocols';

const FALLBACK_MAX_TOKENS = 8192;

/** How far one request has been adapted to what its provider accepts. */
export interface ByokCompat {
  dropTemperature: boolean;
  /** The field that carries the output limit; without one no limit is sent. */
  maxTokensKey: Protocol['limitKey' | 'otherLimitKey'];
  /** Sent when the model has no limit of its own; 0 means none. */
  fallbackMaxTokens: number;
  /** False asks for one whole reply. */
  stream: boolean;
}

export function initialCompat(protocol: AiProtocol, maxTokens: number | undefined): ByokCompat {
  const { limitKey, needsLimit } = PROTOCOLS[protocol];
  return {
    dropTemperature: false,
    maxTokensKey: maxTokens || needsLimit ? limitKey : undefined,
    fallbackMaxTokens: needsLimit && !maxTokens ? FALLBACK_MAX_TOKENS : 0,
    stream: true,
  };
}

const UNSUPPORTED =
  /unsupported|not support|does\s?n[o']?t support|unrecognized|unknown parameter|invalid[_ ]request|不支持|无法识别|参数错误/;
const ONLY_DEFAULT = /only the default|default \(1\)|仅支持默认/;
const DEMANDED = /required|must be provided|missing|必填|不能为空/;

/**
 * Returns `compat` with one change that fits the text of the refusal, or undefined if none fits.
 */
export function nextCompat(
  refusal: string,
  compat: ByokCompat,
  protocol: AiProtocol,
): ByokCompat | undefined {
  const text = refusal.toLowerCase();
  const isUnsupported = UNSUPPORTED.test(text);
  const { dropTemperature, maxTokensKey, fallbackMaxTokens, stream } = compat;
  const { limitKey, otherLimitKey } = PROTOCOLS[protocol];

  if (
    !dropTemperature &&
    text.includes('temperature') &&
    (isUnsupported || ONLY_DEFAULT.test(text))
  )
    return { ...compat, dropTemperature: true };
  if (otherLimitKey && maxTokensKey === limitKey && text.includes(otherLimitKey))
    return { ...compat, maxTokensKey: otherLimitKey };
  if (maxTokensKey === 'max_output_tokens' && isUnsupported && text.includes(maxTokensKey))
    return { ...compat, maxTokensKey: undefined };
  if (!maxTokensKey && !fallbackMaxTokens && text.includes('max_tokens') && DEMANDED.test(text))
    return { ...compat, maxTokensKey: limitKey, fallbackMaxTokens: FALLBACK_MAX_TOKENS };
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
