import { createCipheriv, createDecipheriv } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { storeHost } from '../lib/host';

/** Both have 16 characters, and are those of the program that the files are exchanged with. */
export interface PersonFileKeys {
  key: string;
  iv: string;
}

const ALGORITHM = 'aes-128-cbc';
const BLOCK = 16;
const KEY_FILE = 'person-file.json';

/** Throws a sentence for the user while none are configured. */
export function personFileKeys(): PersonFileKeys {
  const file = join(storeHost().app.paths.userData, KEY_FILE);
  try {
    // Users write it, and some editors put an invisible mark before the text.
    const { key, iv } = JSON.parse(readFileSync(file, 'utf8').trim()) as Record<string, unknown>;
    if (isKey(key) && isKey(iv)) return { key, iv };
  } catch {
    // As good as not configured.
  }
  throw new Error(
    `尚未配置命盘交换文件的密钥，无法导出或导入该格式。请在 ${file} 中填写 {"key": "…", "iv": "…"}（各 16 个字符）`,
  );
}

function isKey(value: unknown): value is string {
  return typeof value === 'string' && Buffer.byteLength(value) === BLOCK;
}

/** One line of the exchange file: filled with zero bytes to whole blocks, without a block more. */
export function aesCbcEncryptLegacy(plaintext: string, key: string, iv: string): string {
  const content = Buffer.from(plaintext, 'utf8');
  const filled = Buffer.alloc(Math.ceil(content.length / BLOCK) * BLOCK);
  content.copy(filled);
  const cipher = createCipheriv(ALGORITHM, key, iv).setAutoPadding(false);
  return Buffer.concat([cipher.update(filled), cipher.final()]).toString('base64');
}

/** Throws when the line does not hold whole blocks; a wrong key gives other text. */
export function aesCbcDecryptLegacy(data: string, key: string, iv: string): string {
  const decipher = createDecipheriv(ALGORITHM, key, iv).setAutoPadding(false);
  const content = Buffer.concat([decipher.update(Buffer.from(data, 'base64')), decipher.final()]);
  // oxlint-disable-next-line no-control-regex
  return content.toString('utf8').replace(/\0+$/, '').trim();
}
