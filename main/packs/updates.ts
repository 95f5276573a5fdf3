/*
 * Looks for installed packs with another published version and downloads them without being asked.
 * Two limits keep it quiet: a minimum gap between checks, and a longer wait for a file that has
 * failed. The wait depends on the failures noted here, which are kept by pack and checksum.
 */
import { messageOf } from '../lib/failures';
import { downloadPack } from './download';
import { DownloadStoppedError } from './downloadErrors';
import { listPacks } from './list';
import { noteSilentFailure, silentFailureOf } from './silentFailures';

const SILENT_CHECK_MIN_GAP_MS = 10 * 60_000;
const SILENT_RETRY_MS = 6 * 3600_000;

let lastCheck = 0;

/** Updates the installed packs, one after the other. Never throws. */
export async function silentDailyCheck(): Promise<void> {
  const now = Date.now();
  if (now - lastCheck < SILENT_CHECK_MIN_GAP_MS) return;
  // Set before the first await, so that a second call during a long check returns at once.
  lastCheck = now;
  try {
    const { list } = await listPacks();
    for (const { id, md5, status } of list) {
      if (status !== 'update') continue;
      const failure = silentFailureOf(id);
      // A newly published file has another checksum and is tried without waiting.
      if (failure?.md5 === md5 && now - failure.at < SILENT_RETRY_MS) {
        console.info(`[kbpack] ${id} 上次更新失败，等待新文件或手动重试`);
      } else await updateSilently(id, md5);
    }
  } catch (error) {
    console.warn('[kbpack] 静默检查更新失败：', error);
  }
}

async function updateSilently(packId: string, md5: string): Promise<void> {
  console.info(`[kbpack] ${packId} 有新版本，静默更新`);
  try {
    await downloadPack(packId, { silent: true });
  } catch (error) {
    // A stopped download isn't a failure, so the next check may try again.
    if (error instanceof DownloadStoppedError) return;
    noteSilentFailure({ packId, md5, at: Date.now(), msg: messageOf(error) });
    console.warn(`[kbpack] ${packId} 静默更新失败，6 小时内不再自动重试：`, error);
  }
}
