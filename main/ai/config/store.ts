import { existsSync, readFileSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import type { AiConfig, AiProvider } from '@vondrel/bridge';
import { isDbReady } from '../../db/connection';
import { getSetting, setSettings } from '../../db/dao/settings';
import { storeHost } from '../../lib/host';
import { agree } from './addresses';
import { normalize } from './normalize';

const PROVIDERS = 'ai.providers';
const DEFAULT_PROVIDER = 'ai.default.providerId';
const DEFAULT_MODEL = 'ai.default.modelId';

const OLDER_FILE = 'ai-providers.json';

export function loadAiConfig(): AiConfig {
  if (!isDbReady()) return normalize(undefined);
  if (!getSetting(PROVIDERS)) migrateLegacyConfigFile();
  const providerId = getSetting(DEFAULT_PROVIDER);
  const modelId = getSetting(DEFAULT_MODEL);
  return normalize({
    providers: parseProviders(getSetting(PROVIDERS)),
    default: { providerId, modelId },
  });
}

/**
 * Only text that isn't JSON counts as an empty list. A failure to read the database has to throw:
 * with an empty list instead, the next save would delete all providers.
 */
function parseProviders(stored: string | undefined): AiProvider[] {
  try {
    return JSON.parse(stored || '[]') as AiProvider[];
  } catch (error) {
    console.error('[aiconfig] 读取失败，回退默认配置', error);
    return [];
  }
}

/** Returns what was stored. The key of a removed provider is kept in case it is added again. */
export function saveAiConfig(given: AiConfig): AiConfig {
  const config = normalize(given);
  if (!isDbReady()) throw new Error('数据库未初始化，AI 渠道配置暂时无法保存');
  setSettings({
    [PROVIDERS]: JSON.stringify(config.providers),
    [DEFAULT_PROVIDER]: config.default?.providerId ?? '',
    [DEFAULT_MODEL]: config.default?.modelId ?? '',
  });
  return config;
}

/**
 * Before 1.0.0, the configuration was kept in a file. Returns true if it was moved into the
 * database now.
 */
export function migrateLegacyConfigFile(): boolean {
  try {
    if (!isDbReady() || getSetting(PROVIDERS) !== undefined) return false;
    const file = join(storeHost().app.paths.userData, OLDER_FILE);
    if (!existsSync(file)) return false;
    const stored = JSON.parse(readFileSync(file, 'utf8')) as Partial<AiConfig> | null;
    if (!Array.isArray(stored?.providers)) {
      console.warn('[aiconfig] 旧配置文件格式异常，跳过迁移:', file);
      return false;
    }
    const { providers } = saveAiConfig(stored as AiConfig);
    // The file was in the user's own folder.
    for (const { id, baseUrl } of providers) agree(id, baseUrl);
    renameSync(file, `${file}.migrated`);
    console.info(
      `[aiconfig] 已从 ${OLDER_FILE} 迁入 sqlite：${providers.length} 个提供方（旧文件改名 ${OLDER_FILE}.migrated）`,
    );
    return true;
  } catch (error) {
    console.error('[aiconfig] 旧配置迁移失败（保留原文件，下次启动重试）', error);
    return false;
  }
}
