import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { InstalledPack } from '@vondrel/bridge';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';

const INSTALLED_FILE = 'installed.json';
/** What no file system takes for a plain name, or takes for another one. */
const UNFIT = /^\.|[\\/:*?"<>|\p{Cc}]|[. ]$/u;

/** The folder of the installed packs, one folder a pack beside their index. */
function kbDir(): string {
  const folder = join(storeHost().app.paths.userData, 'knowledge');
  mkdirSync(folder, { recursive: true });
  return folder;
}

const installedPath = () => join(kbDir(), INSTALLED_FILE);

/** A pack's own folder. Its id comes from outside, and the folder is removed whole. */
export function kbPackDir(packId: string): string {
  const isPlain = typeof packId === 'string' && packId !== '' && !UNFIT.test(packId);
  if (!isPlain || packId.toLowerCase().startsWith(INSTALLED_FILE))
    throw new Error(`非法知识包: ${packId}`);
  return join(kbDir(), packId);
}

/** The packs that are installed, by their ids; none when the index cannot be read. */
export function readInstalled(): Record<string, InstalledPack> {
  try {
    const index: unknown = JSON.parse(readFileSync(installedPath(), 'utf8'));
    return Object(index) as Record<string, InstalledPack>;
  } catch {
    return {};
  }
}

export function installedPack(packId: string): InstalledPack | undefined {
  const installed = readInstalled();
  return Object.hasOwn(installed, packId) ? installed[packId] : undefined;
}

/** Notes a pack as installed, or with no record as gone. */
export function noteInstalled(packId: string, record: InstalledPack | undefined): void {
  const index = { ...readInstalled(), [packId]: record };
  writeWhole(installedPath(), JSON.stringify(index, null, 2));
}
