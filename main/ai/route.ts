import type { AiChannel, RelayRequest } from '@vondrel/bridge';
import { getSetting } from '../db/dao/settings';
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

function chosenChannel(): AiChannel {
  // `byok.channel` is the older name and counts only if `ai.channel` was never stored.
  const chosen = getSetting('ai.channel') ?? getSetting('byok.channel');
  return chosen === 'byok' ? 'byok' : 'official';
}
