/*
 * Checks `createSecrets` against a key entry in memory: a round trip, a changed byte, and storages
 * that lose the key or throw.
 */
import { expect, test } from 'vitest';
import { createSecrets } from './secrets';
import type { KeyEntry } from './secrets';

function storage(works = true) {
  let kept: string | null = null;
  const entry: KeyEntry = {
    getPassword: () => kept,
    setPassword: (password) => {
      if (works) kept = password;
    },
  };
  // Hands out the same entry each time, so a second `createSecrets` finds the first one's key, as
  // after a restart.
  return () => entry;
}

test('a secret can be decrypted after a restart, but not if its bytes were changed', () => {
  const openEntry = storage();
  const locked = createSecrets('test', openEntry).encrypt('口令 🔑');
  expect(Buffer.from(locked).includes('口令')).toBe(false);
  const later = createSecrets('test', openEntry);
  expect(later.decrypt(locked)).toBe('口令 🔑');
  // Flips one bit of the ciphertext, so GCM's tag no longer matches.
  locked[locked.length - 1]! ^= 1;
  expect(() => later.decrypt(locked)).toThrow();
});

test.each([
  ['forgets', storage(false)],
  [
    'is missing',
    () => {
      throw new Error('no storage');
    },
  ],
])('a storage that %s is not available', (_what, openEntry) => {
  const secrets = createSecrets('test', openEntry);
  expect(secrets.available()).toBe(false);
  expect(() => secrets.encrypt('x')).toThrow();
});
