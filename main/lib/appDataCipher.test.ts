/*
 * Checks that texts survive encryption and decryption, that altered or truncated ones are refused,
 * and where the key is stored. Each test gets a new user data folder, and since the key is
 * remembered per folder, each also gets a new key.
 */
import { mkdirSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tempStore } from '../db/tempStore';
import { aesGcmDecrypt, aesGcmEncrypt } from './appDataCipher';
import { setStoreHost, storeHost } from './host';

let store: ReturnType<typeof tempStore>;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

test('an encrypted text is read only if it is unchanged and has the key of this user', () => {
  const [one, two] = [aesGcmEncrypt('登录'), aesGcmEncrypt('登录')];
  // A random IV for each call makes equal texts encrypt differently.
  expect(one).not.toBe(two);
  expect([aesGcmDecrypt(one), aesGcmDecrypt(two), aesGcmDecrypt(aesGcmEncrypt(''))]).toEqual([
    '登录',
    '登录',
    '',
  ]);
  const bytes = Buffer.from(one, 'base64');
  // The first byte of each part: the IV at 0, the tag at 12 and the cipher text at 12 + 16 = 28.
  // Flipping one bit in any of them must make decryption fail.
  for (const at of [0, 12, 28]) {
    const changed = Buffer.from(bytes);
    changed[at]! ^= 1;
    expect(() => aesGcmDecrypt(changed.toString('base64'))).toThrow();
  }
  // These are too short to hold a full tag: 20 bytes leave only 8 after the IV.
  for (const broken of ['', 'AAAA', bytes.subarray(0, 20).toString('base64')]) {
    expect(() => aesGcmDecrypt(broken)).toThrow();
  }
  // Windows has no such file modes; there the user's own folder protects the file.
  const rights = process.platform === 'win32' ? 0o666 : 0o600;
  expect(statSync(join(store.userData, 'app-data.key')).mode & 0o777).toBe(rights);
});

test('the key is kept in the protected storage if the system has one', async () => {
  // Reversing the bytes is enough to tell sealed content from plain, and doing it again restores
  // it.
  const seal = (text: string) => Buffer.from(text, 'utf8').reverse();
  const secrets = {
    available: () => true,
    name: 'test',
    encrypt: seal,
    decrypt: (bytes: Uint8Array) => Buffer.from(bytes).reverse().toString('utf8'),
  };
  setStoreHost({ app: storeHost().app, secrets });
  const text = aesGcmEncrypt('登录');
  expect(readdirSync(store.userData).filter((name) => name.includes('key'))).toEqual([
    'app-data.key.enc',
  ]);

  // The next start reads the same key.
  vi.resetModules();
  // After the reset, the new modules have neither a host nor a remembered key, so the host must be
  // set first and the key has to come from the sealed file.
  const host = await import('./host');
  host.setStoreHost({ app: storeHost().app, secrets });
  const next = await import('./appDataCipher');
  expect(next.aesGcmDecrypt(text)).toBe('登录');
});
