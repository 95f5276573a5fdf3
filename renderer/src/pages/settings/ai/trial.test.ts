import type { AiConfig, AiProvider } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { fakePage } from '../../../lib/fakePage';
import { createProviders } from './providers';
import { createTrial } from './trial';

test('a form that is opened right after another was given up finds the key from before', async () => {
  const keys = new Map([['acme', 'sk-old']]);
  fakePage({
    'aiConfig.save': async (config: AiConfig) => config,
    'byok.loadKey': async (id: string) => keys.get(id),
    'byok.saveKey': async (id: string, key: string) => void keys.set(id, key),
  });
  const providers = createProviders();
  const acme: AiProvider = {
    id: 'acme',
    name: 'Acme',
    protocol: 'openai-completions',
    baseUrl: 'https://acme.example',
    requiresKey: true,
    models: [],
  };
  await providers.put(acme);
  const givenUp = createTrial(providers);
  await givenUp.store(acme, 'sk-tried');
  void givenUp.takeBack();
  expect(await createTrial(providers).loadKey('acme')).toBe('sk-old');
});
