import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { storeHost } from './host';
import { writeWhole } from './writeWhole';

let known: { userData: string; key: string } | undefined;

/**
 * Returns the secret that the cipher key is made of. It is random, created on first use, and kept
 * in the protected storage or, if the system has none, in a file that only the user can read.
 */
export function appDataKey(): string {
  const { userData } = storeHost().app.paths;
  if (known?.userData !== userData) {
    known = { userData, key: storedKey(userData) || newKey(userData) };
  }
  return known.key;
}

function files(userData: string) {
  return { sealed: join(userData, 'app-data.key.enc'), plain: join(userData, 'app-data.key') };
}

function storedKey(userData: string): string | undefined {
  const { sealed, plain } = files(userData);
  try {
    if (existsSync(plain)) return readFileSync(plain, 'utf8');
    if (existsSync(sealed)) return storeHost().secrets.decrypt(readFileSync(sealed));
  } catch (err) {
    // Only the stored login is lost with the key, so the user just signs in again.
    console.warn('[db] 应用数据密钥无法读取，已重新生成：', err);
  }
  return undefined;
}

function newKey(userData: string): string {
  const { secrets } = storeHost();
  const { sealed, plain } = files(userData);
  const key = randomBytes(32).toString('base64');
  rmSync(sealed, { force: true });
  if (secrets.available()) writeWhole(sealed, secrets.encrypt(key));
  else writeWhole(plain, key);
  return key;
}
