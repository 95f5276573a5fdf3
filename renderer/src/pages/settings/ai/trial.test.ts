/*
 * Checks that a trial, which stores a provider and key provisionally, can be undone without
 * disturbing later actions. The real provider store runs against a faked bridge, so the order of
 * saves is the one the page has.
 */
import type { AiConfig, AiProvider } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { fakePage } from '../../../lib/fakePage';
import { createProviders } from './providers';
import { createTrial } from './trial';

const acme: AiProvider = {
  id: 'acme',
  name: 'Acme',
  protocol: 'openai-completions',
  baseUrl: 'https://acme.example',
  requiresKey: true,
  models: [],
};

async function providersWithAcme() {
  // Stands for the key storage. It outlives a single trial, so a second one sees whatever the
  // first left behind.
  const keys = new Map([['acme', 'sk-old']]);
  fakePage({
    'aiConfig.save': async (config: AiConfig) => config,
    'byok.loadKey': async (id: string) => keys.get(id),
    'byok.saveKey': async (id: string, key: string) => void keys.set(id, key),
  });
  const providers = createProviders();
  await providers.put(acme);
  return providers;
}

test('a form that is opened right after another was cancelled finds the original key', async () => {
  const providers = await providersWithAcme();
  const givenUp = createTrial(providers);
  await givenUp.store(acme, 'sk-tried');
  // Deliberately not awaited: the new trial asks for the key while the old one is still being
  // undone, and must not get 'sk-tried'.
  void givenUp.takeBack();
  expect(await createTrial(providers).loadKey('acme')).toBe('sk-old');
});

test('a provider deleted while its form is open is not restored when the form closes', async () => {
  const providers = await providersWithAcme();
  const trial = createTrial(providers);
  await trial.store({ ...acme, name: 'Tried' }, 'sk-tried');
  // Happens between storing and taking back, so undoing must restore the key but leave the
  // provider deleted.
  await providers.remove('acme');
  await trial.takeBack();
  expect(providers.read().config.providers).toEqual([]);
  expect(await trial.loadKey('acme')).toBe('sk-old');
});
