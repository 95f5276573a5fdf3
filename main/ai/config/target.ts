import type { AiConfig, AiProvider } from '@vondrel/bridge';
import { isWebAddress } from '@vondrel/bridge';

/** For a model whose context window isn't known. */
const DEFAULT_CONTEXT_WINDOW = 32_000;
const TIMEOUT_MS = 120_000;

/** The provider and model that a question is sent to, or why it can't be sent. */
export type ByokTarget = { error: string } | ResolvedTarget;

export interface ResolvedTarget {
  error?: undefined;
  provider: AiProvider;
  modelId: string;
  /** In tokens. */
  contextWindow: number;
  /** Absent when the provider decides. */
  maxTokens?: number;
  /** How long the reply may take to begin. */
  timeoutMs: number;
}

/** The default fills in what the selection leaves out. */
export function resolveByokTarget(
  { providers, default: chosen }: AiConfig,
  selection: { providerId?: string; modelId?: string },
): ByokTarget {
  const providerId = selection.providerId || chosen?.providerId;
  const modelId = selection.modelId || chosen?.modelId;
  if (!providerId) return { error: withoutChoice(providers) };
  const provider = providers.find(({ id }) => id === providerId);
  if (!provider)
    return { error: `配置里没有厂商「${providerId}」——请在「设置 → AI 通道」重新选择或添加` };
  const { name, baseUrl, models } = provider;
  if (!isWebAddress(baseUrl)) {
    const shown = baseUrl || '空';
    return { error: `厂商「${name}」的接口地址无效（${shown}）：需以 http:// 或 https:// 开头` };
  }
  if (!modelId) return { error: withoutModel(provider) };
  const model = models.find(({ id }) => id === modelId);
  return {
    provider,
    modelId,
    contextWindow: model?.contextWindow ?? DEFAULT_CONTEXT_WINDOW,
    maxTokens: model?.maxTokens,
    timeoutMs: TIMEOUT_MS,
  };
}

function withoutChoice(providers: AiProvider[]): string {
  if (providers.length === 0)
    return '当前 AI 通道是「BYOK 自带模型」，但还没有添加任何提供方，请求未发出。请到「设置 → AI 通道 → 模型」点「＋ 添加提供方」或「＋ 添加自定义提供方」，或把通道切回「官方」。';
  // The settings page shows a provider without models as chosen, but it can't be stored as that.
  const empty = providers.findLast(({ models }) => models.length === 0);
  if (empty) return withoutModel(empty);
  return '当前 AI 通道是「BYOK 自带模型」，但还没选提供方，请求未发出。请到「设置 → AI 通道 → 模型」选择提供方与模型，或切回「官方」。';
}

const withoutModel = ({ name }: AiProvider) =>
  `厂商「${name}」下还没填模型名——请在「设置 → AI 通道 → 模型」手填模型 id（如 deepseek-chat）`;
