import { migrateLegacyKeyFiles } from './config/keys';
import { migrateLegacyConfigFile } from './config/store';
import { syncOwnedMaterials } from './materials/sync';

const SYNC_AFTER_MS = 8000;

/** Moves providers and keys that earlier versions kept in files into the database. */
export function moveAiConfig(): void {
  const config = migrateLegacyConfigFile();
  const keys = migrateLegacyKeyFiles();
  if (!config && keys === 0) return;
  console.log(
    `[main] AI 渠道配置已统一到 sqlite（配置迁移=${config ? '是' : '否'}，Key 迁移=${keys} 条）`,
  );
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
