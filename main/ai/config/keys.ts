import { createHash } from 'node:crypto';
import { existsSync, readFileSync, readdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { changeAgreed, readAgreed } from '../../agreed/agreed';
import { isDbReady } from '../../db/connection';
import { deleteSetting, getAllSettings, getSetting, setSetting } from '../../db/dao/settings';
import { storeHost } from '../../lib/host';

const KEY_SETTING = 'byok.key.';
const OLDER_FOLDER = 'byok-keys';
const OLDER_ENDING = '.enc';

/**
 * Encrypts the key with the system's protected storage. Throws if there is none: a key is never
 * stored in the clear.
 */
export function saveKey(providerId: string, key: string): void {
  const { secrets } = storeHost();
  if (!providerId) throw new Error('缺少 Provider ID，API Key 未保存');
  if (!secrets.available())
    throw new Error(`系统加密不可用（${secrets.name}），无法安全保存 API Key`);
  const locked = Buffer.from(secrets.encrypt(String(key)));
  noteOwner(providerId, locked);
  setSetting(KEY_SETTING + providerId, locked.toString('base64'));
}

const lockedKey = (id: string) => Buffer.from(getSetting(KEY_SETTING + id) ?? '', 'base64');
const hashOf = (locked: Buffer) => createHash('sha256').update(locked).digest('hex');

/**
 * Who changes an archive can't read the keys in it, but could put the key for one provider in the
 * place of another's.
 */
function noteOwner(id: string, locked: Buffer): void {
  const { keys } = readAgreed();
  const hash = hashOf(locked);
  if (keys.every((key) => key.hash !== hash)) changeAgreed({ keys: [...keys, { id, hash }] });
}

function isOfAnother(id: string, locked: Buffer): boolean {
  const hash = hashOf(locked);
  return readAgreed().keys.some((key) => key.hash === hash && key.id !== id);
}

/** The same for the key that the open archive has for this provider. */
export function noteStoredKey(id: string): void {
  const locked = lockedKey(id);
  if (locked.length > 0) noteOwner(id, locked);
}

/** The same for all keys of the open archive. */
export function noteStoredKeys(): void {
  for (const setting of Object.keys(getAllSettings()))
    if (setting.startsWith(KEY_SETTING)) noteStoredKey(setting.slice(KEY_SETTING.length));
}

/** Null if there is no key for this provider, or if this computer can't decrypt it. */
export function loadKey(providerId: string): string | null {
  if (!isDbReady()) return null;
  const { secrets } = storeHost();
  const locked = lockedKey(providerId);
  if (locked.length === 0 || !secrets.available() || isOfAnother(providerId, locked)) return null;
  try {
    return secrets.decrypt(locked);
  } catch {
    return null;
  }
}

export const deleteKey = (providerId: string) => deleteSetting(KEY_SETTING + providerId);
export const hasKey = (providerId: string) => loadKey(providerId) !== null;

/**
 * Before 1.0.0, each encrypted key was kept in a file. Returns how many were moved into the
 * database.
 */
export function migrateLegacyKeyFiles(): number {
  try {
    const folder = join(storeHost().app.paths.userData, OLDER_FOLDER);
    if (!isDbReady() || !existsSync(folder)) return 0;
    let moved = 0;
    for (const name of readdirSync(folder)) {
      const setting = KEY_SETTING + name.slice(0, -OLDER_ENDING.length);
      const isKey = name.endsWith(OLDER_ENDING) && setting !== KEY_SETTING;
      if (!isKey || getSetting(setting) !== undefined) continue;
      setSetting(setting, readFileSync(join(folder, name)).toString('base64'));
      moved++;
    }
    renameSync(folder, `${folder}.migrated`);
    console.info(
      `[byok] API Key 已迁入 sqlite：${moved} 条（旧目录已改名 ${OLDER_FOLDER}.migrated）`,
    );
    return moved;
  } catch (error) {
    console.error('[byok] API Key 迁移失败（保留旧目录，下次启动重试）', error);
    return 0;
  }
}
