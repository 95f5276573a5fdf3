/*
 * Answers the pages' requests on packs and passes download progress on to the windows. Requests go
 * straight to the functions of the pack modules; download and delete are wrapped so that a success
 * is also counted. Automatic updates call `downloadPack` themselves and so aren't counted here.
 */
import type { Shell } from '@vondrel/shell';
import type { HandlersOf } from '../lib/handlersOf';
import { track } from '../track/track';
import { push } from '../windows/push';
import { getPackBook, getPackEntries } from './content';
import { downloadPack } from './download';
import { listPacks } from './list';
import { onPackProgress } from './progress';
import { deletePack } from './remove';
import { getSilentFailures } from './silentFailures';
import { silentDailyCheck } from './updates';

export function packHandlers({ windows }: Pick<Shell, 'windows'>): HandlersOf<'pack'> {
  // The subscription is never ended, so a second call of `packHandlers` would send each report
  // twice.
  onPackProgress((progress) => {
    // The windows are read anew for each report, so one that was opened during a download gets the
    // rest.
    for (const window of windows.list())
      if (!window.hidden) push(window, 'pack.onProgress', progress);
  });
  return {
    list: listPacks,
    async download(packId) {
      const record = await downloadPack(packId);
      // Reached only if the download succeeded; a failure goes to the page uncounted.
      track('kb_download_pack', { productId: packId, type: 'free' });
      return record;
    },
    async delete(packId) {
      await deletePack(packId);
      track('kb_delete_pack', { productId: packId });
    },
    entries: getPackEntries,
    book: getPackBook,
    silentCheck: silentDailyCheck,
    failures: getSilentFailures,
  };
}
