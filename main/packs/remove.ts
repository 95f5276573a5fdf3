/*
 * Deletes an installed pack: stops its download, then removes folder, index entry and noted update
 * failure.
 */
import { rm } from 'node:fs/promises';
import { stopDownload } from './download';
import { installedPack, kbPackDir, noteInstalled } from './installed';
import { forgetSilentFailure } from './silentFailures';

/** Removes a pack with everything that lies in its folder. */
export async function deletePack(packId: string): Promise<void> {
  // Throws for an unfit id before anything is stopped or deleted.
  const folder = kbPackDir(packId);
  await stopDownload(packId);
  if (!installedPack(packId)) return;
  await rm(folder, { recursive: true, force: true });
  // Comes after the folder, so that a pack whose deletion failed stays listed and can be deleted
  // again.
  noteInstalled(packId, undefined);
  forgetSilentFailure(packId);
}
