import type { AiChannel, AiProvider, RelayRequest } from '@vondrel/bridge';
import { getSetting } from '../db/dao/settings';
import { isAgreed } from './config/addresses';
import { hasKey } from './config/keys';
import { loadAiConfig } from './config/store';
import { resolveByokTarget } from './config/target';

/** The channel, provider and model that a question goes to. */
export interface Route {
  channel: AiChannel;
  providerId?: string;
  modelId?: string;
  providerName?: string;
  baseUrl?: string;
  /** Why the user's own provider cannot be asked. */
  targetError?: string;
}

/** The settings fill in what the request leaves out. */
export function routeOf(request: Partial<RelayRequest> = {}): Route {
  const channel = request.channel ?? chosenChannel();
  const config = loadAiConfig();
  const providerId = request.providerId || config.default?.providerId;
  const modelId = request.modelId || config.default?.modelId;
  const target = resolveByokTarget(config, { providerId, modelId });
  const where =
    target.error === undefined
      ? { providerName: target.provider.name, baseUrl: target.provider.baseUrl }
      : { providerName: providerId, targetError: target.error };
  return { channel, providerId, modelId, ...where };
}

/**
 * The provider that the next question would go to, if only the user's agreement to its address is
 * missing.
 */
export function providerToAgree(): AiProvider | null {
  const target = resolveByokTarget(loadAiConfig(), {});
  if (chosenChannel() !== 'byok' || target.error !== undefined) return null;
  const { provider } = target;
  const isUsable = !provider.requiresKey || hasKey(provider.id);
  return isUsable && !isAgreed(provider) ? provider : null;
}

function chosenChannel(): AiChannel {
  // `byok.channel`, the name before 1.0.0, counts only if `ai.channel` was never stored.
  const chosen = getSetting('ai.channel') ?? getSetting('byok.channel');
  return chosen === 'byok' ? 'byok' : 'official';
}
