import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { changeAgreed, hasAgreed } from '../agreed/agreed';
import { takeOverConsents } from '../agreed/consent';
import { storeHost } from '../lib/host';
import { agree } from './config/addresses';
import { migrateLegacyKeyFiles, noteStoredKeys } from './config/keys';
import { loadAiConfig, migrateLegacyConfigFile } from './config/store';
import { syncOwnedMaterials } from './materials/sync';
import { routeOf } from './route';

const SYNC_AFTER_MS = 8000;

/** Moves providers and keys that were kept in files before 1.0.0 into the database. */
export function moveAiConfig(): void {
  const config = migrateLegacyConfigFile();
  const keys = migrateLegacyKeyFiles();
  if (!config && keys === 0) return;
  console.log(
    `[main] AI 渠道配置已统一到 sqlite（配置迁移=${config ? '是' : '否'}，Key 迁移=${keys} 条）`,
  );
}

/**
 * Builds before 1.0.0 kept in the archive what the user had agreed to. After the update, that of
 * the open archive counts. In a new installation nobody has agreed to anything yet, even if
 * somebody's archive is already in its place: no such build has left its drafts there.
 *
 * The providers count only if they are in use. Builds before 1.0.0 switched to the official channel
 * when the user refused those of a strange archive, but left them in it.
 */
export function takeOverAgreed(): void {
  if (hasAgreed()) return;
  try {
    if (existsSync(join(storeHost().app.paths.userData, 'drafts.db'))) {
      const inUse = routeOf().channel === 'byok' ? loadAiConfig().providers : [];
      for (const { id, baseUrl } of inUse) agree(id, baseUrl);
      noteStoredKeys();
      takeOverConsents();
    }
    changeAgreed({});
  } catch (error) {
    console.error('[main] 已有的授权未能接管（需要时会重新询问）：', error);
  }
}

/**
 * Downloads the user's books and skills, so that questions find them on this computer. Waits until
 * the start is over.
 */
export function syncMaterialsSoon(): void {
  setTimeout(() => {
    syncOwnedMaterials().catch((error: unknown) =>
      console.warn('[main] 本地内容静默同步失败（不影响启动）:', error),
    );
  }, SYNC_AFTER_MS).unref();
}
