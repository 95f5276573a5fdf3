import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { createRequire } from 'node:module';
import type { ShellSecrets } from './api';

/** One entry of the operating system's protected storage. */
export interface KeyEntry {
  getPassword(): string | null;
  setPassword(password: string): void;
}

const NAMES: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'macOS 钥匙串',
  win32: 'Windows 凭据管理器',
};

const CIPHER = 'aes-256-gcm';
const IV_BYTES = 12;
const TAG_BYTES = 16;

function systemEntry(appName: string): KeyEntry {
  const { Entry } = createRequire(import.meta.url)('@napi-rs/keyring') as {
    Entry: new (service: string, account: string, options: object) => KeyEntry;
  };
  // By default, Linux would fall back to the kernel's keyring, which forgets everything at a
  // restart.
  return new Entry(appName, 'storage key', { linux: { store: 'secret-service' } });
}

/** In tests the key comes from VONDREL_TEST_KEY. Without it there is no protected storage. */
export const testedEntry = (): KeyEntry => ({
  getPassword: () => process.env.VONDREL_TEST_KEY ?? null,
  setPassword() {},
});

/**
 * Encrypts with a key that the operating system keeps, so the encrypted bytes may be stored in any
 * file.
 */
export function createSecrets(appName: string, openEntry = systemEntry): ShellSecrets {
  let key: Buffer | undefined;

  function storedKey(): Buffer {
    if (key) return key;
    const entry = openEntry(appName);
    let stored = entry.getPassword();
    if (!stored) {
      entry.setPassword(randomBytes(32).toString('base64'));
      // Read back, because a secret could never be decrypted if the storage had not kept the key.
      stored = entry.getPassword();
    }
    const bytes = Buffer.from(stored ?? '', 'base64');
    if (bytes.length !== 32) throw new Error('The protected storage holds no usable key');
    return (key = bytes);
  }

  return {
    name: NAMES[process.platform] ?? '系统密钥环',
    available() {
      try {
        return storedKey().length > 0;
      } catch {
        return false;
      }
    },
    encrypt(text) {
      const iv = randomBytes(IV_BYTES);
      const cipher = createCipheriv(CIPHER, storedKey(), iv);
      const locked = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
      return Buffer.concat([iv, cipher.getAuthTag(), locked]);
    },
    decrypt(bytes) {
      const iv = bytes.subarray(0, IV_BYTES);
      const decipher = createDecipheriv(CIPHER, storedKey(), iv);
      decipher.setAuthTag(bytes.subarray(IV_BYTES, IV_BYTES + TAG_BYTES));
      const open = [decipher.update(bytes.subarray(IV_BYTES + TAG_BYTES)), decipher.final()];
      return Buffer.concat(open).toString('utf8');
    },
  };
}
