import { createCipheriv, createDecipheriv } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { storeHost } from '../lib/host';

/** Each has 16 characters. They must be those of the program that the files are exchanged with. */
export interface PersonFileKeys {
  key: string;
  iv: string;
}

const ALGORITHM = 'aes-128-cbc';
const BLOCK = 16;
const KEY_FILE = 'person-file.json';

/** Throws an error with a message for the user if no keys are configured. */
export function personFileKeys(): PersonFileKeys {
  const file = join(storeHost().app.paths.userData, KEY_FILE);
  try {
    // Users write this file, and some editors put an invisible mark before the text.
    const { key, iv } = JSON.parse(readFileSync(file, 'utf8').trim()) as Record<string, unknown>;
    if (isKey(key) && isKey(iv)) return { key, iv };
  } catch {
    // Treated as not configured.
  }
  throw new Error(
    `尚未配置命盘交换文件的密钥，无法导出或导入该格式。请在 ${file} 中填写 {"key": "…", "iv": "…"}（各 16 个字符）`,
  );
}

function isKey(value: unknown): value is string {
  return typeof value === 'string' && Buffer.byteLength(value) === BLOCK;
}

/** Encrypts a line of the exchange file, padded with zero bytes to whole blocks and no further. */
export function aesCbcEncryptLegacy(plaintext: string, key: string, iv: string): string {
  const content = Buffer.from(plaintext, 'utf8');
  const filled = Buffer.alloc(Math.ceil(content.length / BLOCK) * BLOCK);
  content.copy(filled);
  const cipher = createCipheriv(ALGORITHM, key, iv).setAutoPadding(false);
  return Buffer.concat([cipher.update(filled), cipher.final()]).toString('base64');
}

/**
 * Throws unless the line has whole blocks. A wrong key isn't noticed and gives meaningless text.
 */
export function aesCbcDecryptLegacy(data: string, key: string, iv: string): string {
  const decipher = createDecipheriv(ALGORITHM, key, iv).setAutoPadding(false);
  const content = Buffer.concat([decipher.update(Buffer.from(data, 'base64')), decipher.final()]);
  // oxlint-disable-next-line no-control-regex
  return content.toString('utf8').replace(/\0+$/, '').trim();
}
