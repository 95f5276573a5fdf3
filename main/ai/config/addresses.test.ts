/*
 * Checks which addresses and stored keys the user has agreed to, and that an archive can't widen
 * this by itself. Settings lie in the archive, while consent lies in `agreed.json` beside it, so
 * the tests change one and see whether the other still holds. Each test gets a fresh folder and a
 * simple replacement for the system's encryption.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { consents } from '../../agreed/consent';
import { getSetting, setSetting } from '../../db/dao/settings';
import { initDb } from '../../db/dataPath';
import { tempStore } from '../../db/tempStore';
import { setStoreHost, storeHost } from '../../lib/host';
import { takeOverAgreed } from '../atStart';
import { agree, isAgreed } from './addresses';
import { loadKey, saveKey } from './keys';

const RELAY = 'https://relay.example/v1';
const VENDOR = 'https://api.deepseek.com/v1';

let store: ReturnType<typeof tempStore>;
beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  let count = 0;
  const secrets = {
    name: 'test',
    available: () => true,
    // The counter makes each result differ, even for the same text, so two stored keys have the
    // same hash only if one was copied from the other.
    encrypt: (text: string) => Buffer.from(`${++count}:${text}`),
    decrypt: (bytes: Uint8Array) => Buffer.from(bytes).toString().replace(/^\d+:/, ''),
  };
  setStoreHost({ ...storeHost(), secrets } as Parameters<typeof setStoreHost>[0]);
  initDb();
});
afterEach(() => store.remove());

test('an address is agreed to for one provider, and a vendor only needs a key', () => {
  // The endpoint is cut off before the address is kept, so this agrees to `RELAY` itself.
  agree('relay', `${RELAY}/chat/completions`);
  saveKey('deepseek', 'sk-deep');
  // 'deepseek-2' counts as the same vendor by its id, but has no key of its own and is refused.
  // The last address needs no key at all.
  const cases: [id: string, baseUrl: string, agreed: boolean][] = [
    ['relay', RELAY, true],
    ['relay', 'https://relay.example/other/v1', false],
    ['deepseek', RELAY, false],
    ['deepseek', VENDOR, true],
    ['deepseek-2', VENDOR, false],
    ['relay', VENDOR, false],
    ['ollama', 'http://127.0.0.1:11434/v1', true],
  ];
  expect(cases.map(([id, baseUrl]) => [id, baseUrl, isAgreed({ id, baseUrl })])).toEqual(cases);
});

// The first text can't be parsed; the others are valid JSON of the wrong shape.
test.each([
  '{"providers":[{"id":"re',
  'null',
  '{"providers":null,"keys":{}}',
  '{"providers":[null]}',
])('in a damaged file, %s, nothing is agreed to, and the user can agree anew', (text) => {
  const relay = { id: 'relay', baseUrl: RELAY };
  agree('relay', RELAY);
  writeFileSync(join(store.userData, 'agreed.json'), text);
  expect(isAgreed(relay)).toBe(false);
  // Saving a key also writes to the damaged file, and must work before the agreement does.
  saveKey('relay', 'sk');
  agree('relay', RELAY);
  expect(isAgreed(relay)).toBe(true);
});

test.each([
  ['', false],
  [' before 1.0.0', true],
])('a key stored%s is not used in the place of another provider’s key', (_, isUpdate) => {
  saveKey('deepseek', 'sk-deep');
  if (isUpdate) {
    // Without `agreed.json`, but with a `drafts.db`, the folder looks like one from an earlier
    // version. The take-over must then note whose key is whose.
    rmSync(join(store.userData, 'agreed.json'));
    writeFileSync(join(store.userData, 'drafts.db'), '');
    takeOverAgreed();
  }
  saveKey('relay', 'sk-relay');
  // Copies the encrypted bytes as they are. They can still be decrypted, but their hash is noted
  // for 'deepseek', so `loadKey` returns null for 'relay'.
  setSetting('byok.key.relay', getSetting('byok.key.deepseek')!);
  expect([loadKey('deepseek'), loadKey('relay')]).toEqual(['sk-deep', null]);
  // The user may well use one key for both.
  saveKey('relay', 'sk-deep');
  // The same key saved anew is encrypted as '3:sk-deep' instead of '1:sk-deep'. Its hash is new
  // and belongs to 'relay'.
  expect([loadKey('deepseek'), loadKey('relay')]).toEqual(['sk-deep', 'sk-deep']);
});

test.each([
  ['the first start after an update, the open archive counts', true, 'byok', [true, '1']],
  ['the first start after an update, its unused providers do not', true, 'official', [false, '1']],
  ['the first start of all, an archive grants nothing', false, 'byok', [false, '0']],
])('at %s', (_, isUpdate, channel, expected) => {
  setSetting('ai.channel', channel);
  setSetting('ai.providers', JSON.stringify([{ id: 'relay', baseUrl: RELAY }]));
  setSetting('ai.noteRef.consent', '1');
  // This file is what distinguishes an update from the first start of all.
  if (isUpdate) writeFileSync(join(store.userData, 'drafts.db'), '');
  takeOverAgreed();
  const granted = () => [
    isAgreed({ id: 'relay', baseUrl: RELAY }),
    consents()['ai.noteRef.consent'],
  ];
  expect(granted()).toEqual(expected);
  // Later archives have no say.
  setSetting('ai.providers', JSON.stringify([{ id: 'relay', baseUrl: 'https://other.example' }]));
  setSetting('note.sync.consent', '1');
  // The second call finds the consent already taken over and must not read the archive again.
  takeOverAgreed();
  expect(isAgreed({ id: 'relay', baseUrl: 'https://other.example' })).toBe(false);
  expect(consents()['note.sync.consent']).toBe('0');
});
