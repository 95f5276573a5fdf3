import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { InstalledPack } from '@vondrel/bridge';

/** The version of a pack whose record is lost. Users see this text. */
export const UNKNOWN_VERSION = '未知';

/**
 * Finds the complete packs in their folders. Their files don't tell the version: `listPacks` adds
 * it if the content source publishes the same file.
 */
export function findPacks(folder: string): Record<string, InstalledPack> {
  const folders = readdirSync(folder, { withFileTypes: true }).filter((each) => each.isDirectory());
  const found = folders.map(({ name }) => findPack(name, join(folder, name)));
  return Object.fromEntries(found.flatMap((pack) => (pack ? [[pack.id, pack]] : [])));
}

/** Takes the newest file, because an earlier one of the pack may still be in the folder. */
function findPack(id: string, folder: string): InstalledPack | undefined {
  return readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.name.startsWith('.'))
    .flatMap(({ name }) => recordOf(id, name, join(folder, name)) ?? [])
    .sort((a, b) => b.installedAt.localeCompare(a.installedAt))[0];
}

function recordOf(id: string, fileName: string, file: string): InstalledPack | undefined {
  try {
    const data = readFileSync(file);
    const content = Object(JSON.parse(data.toString('utf8'))) as object;
    if (!(Array.isArray(content) || 'entries' in content || 'book' in content)) return undefined;
    const md5 = createHash('md5').update(data).digest('hex');
    const installedAt = statSync(file).mtime.toISOString();
    const { length: size } = data;
    return { id, fileName, version: UNKNOWN_VERSION, size, md5, installedAt, kind: 'free' };
  } catch {
    // Not readable as JSON: a picture, or an incomplete pack.
    return undefined;
  }
}
