import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { InstalledPack } from '@vondrel/bridge';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';
import { findPacks } from './findPacks';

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

/** The packs that are installed, by their ids. A damaged index is written anew from what is there. */
export function readInstalled(): Record<string, InstalledPack> {
  let isHeld = false;
  try {
    const index: unknown = JSON.parse(readFileSync(installedPath(), 'utf8'));
    if (isRecord(index)) return index as Record<string, InstalledPack>;
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    isHeld = code !== undefined && code !== 'ENOENT';
  }
  const found = findPacks(kbDir());
  // Another program may have the index open for a moment, and then it is still good.
  if (!isHeld && Object.keys(found).length > 0) writeIndex(found);
  return found;
}

const isRecord = (index: unknown) =>
  typeof index === 'object' && index !== null && !Array.isArray(index);

const writeIndex = (index: Record<string, InstalledPack | undefined>) =>
  writeWhole(installedPath(), JSON.stringify(index, null, 2));

export function installedPack(packId: string): InstalledPack | undefined {
  const installed = readInstalled();
  return Object.hasOwn(installed, packId) ? installed[packId] : undefined;
}

/** Notes a pack as installed, or with no record as gone. */
export function noteInstalled(packId: string, record: InstalledPack | undefined): void {
  writeIndex({ ...readInstalled(), [packId]: record });
}
