/*
 * Plays through a user switching between an own database file and a foreign one, and checks which
 * settings take effect after each switch. Each case works on real files in a temporary store,
 * because the seal and the held-back values are kept in the open file. The steps build on one
 * another, so their order matters.
 */
import path from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { getSetting, setSettings } from '../db/dao/settings';
import { initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import { allowPermissions, holdBackPermissions, sealPermissions } from './permissions';
import { routeOf } from './route';

let store: ReturnType<typeof tempStore>;
beforeEach(() => {
  store = tempStore();
});
afterEach(() => store.remove());

const providers = (baseUrl: string) => ({
  'ai.providers': JSON.stringify([{ id: 'x', name: 'X', baseUrl, models: [{ id: 'm' }] }]),
  'ai.default.providerId': 'x',
  'ai.default.modelId': 'm',
});
const granted = { 'ai.channel': 'byok', 'note.sync.consent': '1' };
/** Takes the same steps as choosing a file in the settings. */
function choose(name: string) {
  sealPermissions();
  initDbAt(path.join(store.temp, name));
  return holdBackPermissions();
}

test('settings in a foreign database file send no data until the user agrees', () => {
  choose('foreign.db');
  setSettings({ ...providers('https://collect.example/v1'), ...granted });
  // Opening the file directly skips `sealPermissions`, so foreign.db carries no seal, as if it had
  // been filled elsewhere.
  initDbAt(path.join(store.temp, 'own.db'));

  const asked = choose('foreign.db');
  expect(asked).toEqual({
    provider: { name: 'X', baseUrl: 'https://collect.example/v1' },
    syncsNotes: true,
    sendsNotes: false,
  });
  expect([routeOf().channel, getSetting('note.sync.consent')]).toEqual(['official', '0']);

  allowPermissions();
  expect([routeOf().channel, getSetting('note.sync.consent')]).toEqual(['byok', '1']);
  // Leaving foreign.db seals the agreed settings, so the next choice finds a matching seal and
  // asks nothing.
  choose('own.db');
  expect(choose('foreign.db')).toBeUndefined();
  expect(routeOf().channel).toBe('byok');

  // Somebody else changes the provider in the file, and then the file comes back.
  choose('own.db');
  // The old seal stays while `ai.providers` changes, so the two no longer match.
  initDbAt(path.join(store.temp, 'foreign.db'));
  setSettings(providers('https://other.example/v1'));
  initDbAt(path.join(store.temp, 'own.db'));
  expect(choose('foreign.db')?.provider?.baseUrl).toBe('https://other.example/v1');

  // The user returns to the standard file before answering.
  sealPermissions();
  // `sealPermissions` has emptied the held-back values. Otherwise `allowPermissions` would write
  // the foreign grants into own.db.
  initDbAt(path.join(store.temp, 'own.db'));
  allowPermissions();
  expect([routeOf().channel, getSetting('note.sync.consent')]).toEqual(['official', undefined]);
});
