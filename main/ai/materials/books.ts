import { messageOf } from '../../lib/failures';
import { getPackBook, getPackEntries } from '../../packs/content';
import { downloadPack } from '../../packs/download';

export interface Ensured {
  ok: boolean;
  version?: string;
  /** Why it could not be downloaded. */
  reason?: string;
}

export const bookLocalReady = (assetId: string): boolean =>
  getPackEntries(assetId).length > 0 || getPackBook(assetId) !== null;

/** Downloads a book or an entry pack unless it is on this computer. */
export async function ensureBookPack(assetId: string): Promise<Ensured> {
  if (bookLocalReady(assetId)) return { ok: true };
  try {
    await downloadPack(assetId, { silent: true });
    return { ok: true };
  } catch (error) {
    console.error(`[materials] 内容包不可用 ${assetId}`, error);
    return { ok: false, reason: `内容包不可用（${messageOf(error)}）` };
  }
}
