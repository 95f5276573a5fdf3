/*
 * Checks the way of a provider's settings from raw input to the target of a question. Input is
 * first normalised, then saved and loaded, and a target is resolved from the result. The last test
 * covers the move from the older files to the database. The pure functions are tested without a
 * database; tests that need one open it themselves, which lets the last one lay out its old files
 * first.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { AiConfig } from '@vondrel/bridge';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getSetting, setSetting } from '../../db/dao/settings';
import { initDb } from '../../db/dataPath';
import { tempStore } from '../../db/tempStore';
import { migrateLegacyKeyFiles } from './keys';
import { normalize, normalizeBaseUrl, normalizeProtocol } from './normalize';
import { loadAiConfig, saveAiConfig } from './store';
import { resolveByokTarget } from './target';

let store: ReturnType<typeof tempStore>;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

// The second address loses its outer spaces and last slashes, then '/responses' in any case, and
// then the slashes that this leaves at the end. In the last, '/chat' alone is no endpoint and
// stays.
test.each([
  ['https://a.example/v1/chat/completions/', 'https://a.example/v1'],
  ['  https://a.example/v1//Responses// ', 'https://a.example/v1'],
  ['https://a.example/v1/messages', 'https://a.example/v1'],
  ['https://a.example/chat', 'https://a.example/chat'],
])('the address %s has the base %s', (given, base) => {
  expect(normalizeBaseUrl(given)).toBe(base);
});

// 'constructor' is a property that every plain object inherits. It must count as an unknown name
// and not be found by accident.
test.each([
  ['Anthropic', 'anthropic-messages'],
  ['responses', 'openai-responses'],
  ['openai-compatible', 'openai-completions'],
  ['constructor', 'openai-completions'],
  [undefined, 'openai-completions'],
])('the protocol %s is %s', (given, protocol) => {
  expect(normalizeProtocol(given)).toBe(protocol);
});

/**
 * Each entry carries a flaw: spaces around an id, a repeated or blank id, a number as text or
 * below zero. The default names the id without its spaces.
 */
const given = {
  providers: [
    {
      id: ' deepseek ',
      // It would turn the address around in the question that shows both.
      name: '\u202e',
      baseUrl: 'https://one.example/v1',
      models: [
        { id: 'a', contextWindow: '64000.7', maxTokens: -1 },
        { id: 'a', name: 'second' },
        { id: ' ' },
      ],
    },
    { id: 'deepseek', name: 'second' },
    { id: '', name: 'nameless' },
    { id: 'openai', preset: false, requiresKey: false, baseUrl: 'ftp://two.example' },
  ],
  default: { providerId: 'deepseek', modelId: 'a' },
};

test('of entries with the same id the first is kept, and unusable values are left out', () => {
  // The name was only a direction mark, so the id takes its place. 64000.7 is rounded down and -1
  // is left out. The 'ftp' address stays, since normalising doesn't judge the kind of address.
  expect(normalize(given)).toEqual({
    version: 1,
    providers: [
      {
        id: 'deepseek',
        name: 'deepseek',
        protocol: 'openai-completions',
        baseUrl: 'https://one.example/v1',
        requiresKey: true,
        preset: true,
        models: [{ id: 'a', contextWindow: 64000 }],
      },
      {
        id: 'openai',
        name: 'openai',
        protocol: 'openai-completions',
        baseUrl: 'ftp://two.example',
        requiresKey: false,
        models: [],
      },
    ],
    default: { providerId: 'deepseek', modelId: 'a' },
  });
});

test('a default model that no longer exists is neither loaded nor saved', () => {
  initDb();
  const stored = saveAiConfig(given as unknown as AiConfig);
  expect(loadAiConfig()).toEqual(normalize(stored));
  // The provider still exists, but a default counts only as a pair, so the whole default is
  // dropped.
  setSetting('ai.default.modelId', 'gone');
  expect(loadAiConfig().default).toBeUndefined();
  saveAiConfig({ ...stored, default: { providerId: 'deepseek', modelId: 'gone' } });
  expect(getSetting('ai.default.providerId')).toBe('');
});

// Only the listed fields are compared. A model that the provider doesn't list is still used, with
// a context window of 32000 and no limit for the answer.
test.each<[string, Parameters<typeof resolveByokTarget>[1], object]>([
  ['the default', {}, { modelId: 'a', contextWindow: 64000, timeoutMs: 120_000 }],
  [
    'a model outside the catalogue',
    { modelId: 'new' },
    { modelId: 'new', contextWindow: 32000, maxTokens: undefined },
  ],
  ['an unknown provider', { providerId: 'x' }, { error: expect.stringContaining('「x」') }],
  [
    'an address of another kind',
    { providerId: 'openai' },
    { error: '厂商「openai」的接口地址无效（ftp://two.example）：需以 http:// 或 https:// 开头' },
  ],
])('a question goes to %s', (_, selection, target) => {
  expect(resolveByokTarget(normalize(given), selection)).toMatchObject(target);
});

test('if the chosen provider has no model, that is what a question lacks', () => {
  const [provider] = given.providers;
  // Its name differs from the first provider's 'deepseek' only in case, so the message shows which
  // of the two was meant.
  const added = { ...provider, id: 'added', name: 'DeepSeek', models: [] };
  // A blank model id matches no model, so `normalize` leaves the default out. The error must name
  // the added provider all the same.
  const config = normalize({
    providers: [provider, added],
    default: { providerId: 'added', modelId: '' },
  });
  const error = expect.stringContaining('「DeepSeek」下还没填模型名');
  expect(resolveByokTarget(config, {})).toEqual({ error });
});

test('the files from before 1.0.0 are moved into the database once', () => {
  const config = join(store.userData, 'ai-providers.json');
  const keys = join(store.userData, 'byok-keys');
  mkdirSync(keys);
  writeFileSync(config, JSON.stringify(given));
  writeFileSync(join(keys, 'deepseek.enc'), 'locked');
  writeFileSync(join(keys, 'openai.enc'), 'older');
  // There is no provider id before the ending, so this file belongs to nobody and is skipped.
  writeFileSync(join(keys, '.enc'), 'nobody');
  initDb();
  // The database already has a key for this provider. It must win over the file, which is why only
  // one key is counted as moved below.
  setSetting('byok.key.openai', 'bmV3ZXI=');

  expect(loadAiConfig().providers.map(({ id }) => id)).toEqual(['deepseek', 'openai']);
  expect(migrateLegacyKeyFiles()).toBe(1);
  expect(getSetting('byok.key.deepseek')).toBe(Buffer.from('locked').toString('base64'));
  expect(getSetting('byok.key.openai')).toBe('bmV3ZXI=');
  expect([config, keys].map(existsSync)).toEqual([false, false]);
  // The old files are renamed and not deleted.
  expect([`${config}.migrated`, `${keys}.migrated`].map(existsSync)).toEqual([true, true]);
  // The folder no longer has its old name, so a second run finds nothing to do.
  expect(migrateLegacyKeyFiles()).toBe(0);
});
