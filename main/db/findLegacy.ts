import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { storeHost } from '../lib/host';

const LEGACY_DB = 'tarnel.db';
/** The older program also writes the dots of the key with a backslash before them. */
const DATA_FOLDER_LINE = /^[ \t]*mingpan\\?\.other\\?\.dataPath[ \t]*=(.*)$/m;

/** The database of the older program, in its usual places or where its configuration says. */
export function findLegacyDbPath(): string | undefined {
  const { home } = storeHost().app.paths;
  const documents = join(home, 'Documents');
  const files = [
    join(documents, 'tarnel', LEGACY_DB),
    join(documents, LEGACY_DB),
    join(home, 'tarnel', LEGACY_DB),
    `C:\\tarnel\\${LEGACY_DB}`,
  ];
  const found = files.find((file) => existsSync(file));
  if (found) return found;

  for (const folder of [join(documents, 'tarnel'), join(home, 'tarnel'), home]) {
    const dataFolder = configuredFolder(join(folder, 'config.properties'), home);
    if (!dataFolder) continue;
    const file = join(dataFolder, LEGACY_DB);
    if (existsSync(file)) return file;
  }
  return undefined;
}

function configuredFolder(configFile: string, home: string): string | undefined {
  try {
    const value = DATA_FOLDER_LINE.exec(readFileSync(configFile, 'utf8'))?.[1];
    return value?.trim().replace('{HOME}', () => home);
  } catch {
    return undefined;
  }
}
