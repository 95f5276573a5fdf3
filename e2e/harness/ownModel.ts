import type { AiProvider } from '@vondrel/bridge';
import type { Page } from 'playwright-core';
import { setSetting } from './openChart';

export const KEY = 'sk-secret-1234567890';

/**
 * Lets a provider of the user's own answer at this address, to which the user has agreed. The key is
 * the one of "acme".
 */
export async function chooseOwnModel(
  page: Page,
  baseUrl: string,
  change: Partial<AiProvider> = {},
): Promise<void> {
  const provider: AiProvider = {
    id: 'acme',
    name: 'Acme',
    protocol: 'openai-completions',
    baseUrl,
    requiresKey: true,
    models: [{ id: 'star-large' }],
    ...change,
  };
  await page.evaluate(
    ([one, key]) => {
      const chosen = { providerId: one.id, modelId: one.models[0]!.id };
      return Promise.all([
        desk.aiConfig.save({ version: 1, providers: [one], default: chosen }),
        desk.byok.saveKey('acme', key),
        desk.byok.agree(one.id, one.baseUrl),
      ]);
    },
    [provider, KEY] as const,
  );
  await setSetting(page, 'ai.channel', 'byok');
}
