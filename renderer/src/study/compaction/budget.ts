import type { Settings } from '../../settings/types';
import { readSetting } from '../../settings/table';

/**
 * The assumed context window of the online service, whose model is unknown, and of models that
 * don't state theirs.
 */
const USUAL_WINDOW = 32_000;
const LEAST_BUDGET = 4000;

/** The number of tokens that a question may have, including everything that is sent with it. */
export async function inputBudget(settings: Settings): Promise<number> {
  if (readSetting(settings, 'ai.channel') !== 'byok') return USUAL_WINDOW;
  const contextWindow = await resolveByokMaxCtx();
  return contextWindow === undefined
    ? USUAL_WINDOW
    : Math.max(LEAST_BUDGET, Math.floor(contextWindow / 2));
}

/** The context window of the chosen model; undefined while no provider is chosen. */
async function resolveByokMaxCtx(): Promise<number | undefined> {
  const config = await desk.aiConfig.get().catch(() => null);
  const chosen = config?.default;
  const provider = config?.providers.find(({ id }) => id === chosen?.providerId);
  if (!provider) return undefined;
  const model = provider.models.find(({ id }) => id === chosen?.modelId);
  return Math.floor(model?.contextWindow ?? 0) || USUAL_WINDOW;
}
