import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { InstalledPack } from '@vondrel/bridge';
import { isRecord } from '@vondrel/bridge';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';
import { findPacks } from './findPacks';

const INSTALLED_FILE = 'installed.json';
/** Matches names that are hidden, or that some file system refuses or changes. */
const UNFIT = /^\.|[\\/:*?"<>|\p{Cc}]|[. ]$/u;

/** The folder with the index and one folder for each installed pack. */
function kbDir(): string {
  const folder = join(storeHost().app.paths.userData, 'knowledge');
  mkdirSync(folder, { recursive: true });
  return folder;
}

const installedPath = () => join(kbDir(), INSTALLED_FILE);

/**
 * A pack's own folder. Throws for an unsafe id: ids come from outside, and deleting the pack
 * deletes the whole folder.
 */
export function kbPackDir(packId: string): string {
  const isPlain = typeof packId === 'string' && packId !== '' && !UNFIT.test(packId);
  if (!isPlain || packId.toLowerCase().startsWith(INSTALLED_FILE))
    throw new Error(`非法知识包: ${packId}`);
  return join(kbDir(), packId);
}

/** The installed packs by id. If the index is damaged, it is rebuilt from the packs' folders. */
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
  // If the index exists but couldn't be read, another program may have it open. It is still good
  // then.
  if (!isHeld && Object.keys(found).length > 0) writeIndex(found);
  return found;
}

const writeIndex = (index: Record<string, InstalledPack | undefined>) =>
  writeWhole(installedPath(), JSON.stringify(index, null, 2));

export function installedPack(packId: string): InstalledPack | undefined {
  const installed = readInstalled();
  return Object.hasOwn(installed, packId) ? installed[packId] : undefined;
}

/** Adds a pack to the index; without a record, removes it. */
export function noteInstalled(packId: string, record: InstalledPack | undefined): void {
  writeIndex({ ...readInstalled(), [packId]: record });
}
