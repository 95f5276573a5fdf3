import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { InstalledPack } from '@vondrel/bridge';
import { storeHost } from '../lib/host';

const INSTALLED_FILE = 'installed.json';

/** The folder of the installed packs, one folder a pack beside their index. */
export function kbDir(): string {
  const folder = join(storeHost().app.paths.userData, 'knowledge');
  mkdirSync(folder, { recursive: true });
  return folder;
}

/** The packs that are installed, by their ids; none when the index cannot be read. */
export function readInstalled(): Record<string, InstalledPack> {
  try {
    const index: unknown = JSON.parse(readFileSync(join(kbDir(), INSTALLED_FILE), 'utf8'));
    return Object(index) as Record<string, InstalledPack>;
  } catch {
    return {};
  }
}
