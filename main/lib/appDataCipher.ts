import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { appDataKey } from './appDataKey';

const ALGORITHM = 'aes-256-gcm';
const IV_BYTES = 12;
const TAG_BYTES = 16;

/** Encrypts a small text for a file. Returns the IV, the tag and the cipher text as Base64. */
export function aesGcmEncrypt(plaintext: string): string {
  const iv = randomBytes(IV_BYTES);
  const cipher = createCipheriv(ALGORITHM, keyBytes(), iv);
  const encrypted = Buffer.concat([cipher.update(plaintext, 'utf8'), cipher.final()]);
  return Buffer.concat([iv, cipher.getAuthTag(), encrypted]).toString('base64');
}

/** Throws unless the text was made with the same key and is unchanged. */
export function aesGcmDecrypt(payload: string): string {
  const bytes = Buffer.from(payload, 'base64');
  const iv = bytes.subarray(0, IV_BYTES);
  const tag = bytes.subarray(IV_BYTES, IV_BYTES + TAG_BYTES);
  const decipher = createDecipheriv(ALGORITHM, keyBytes(), iv, { authTagLength: TAG_BYTES });
  decipher.setAuthTag(tag);
  const encrypted = bytes.subarray(IV_BYTES + TAG_BYTES);
  return Buffer.concat([decipher.update(encrypted), decipher.final()]).toString('utf8');
}

function keyBytes(): Buffer {
  return Buffer.from(appDataKey(), 'utf8').subarray(0, 32);
}
