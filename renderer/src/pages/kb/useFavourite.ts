import { useDialog } from '../../ui/DialogProvider';
import { favouriteOf } from './kbRows';
import type { PackEntry } from './packEntry';
import { useStoredRows } from './useStoredRows';

/** Saves a copy of an entry, in the open folder if there is one. Resolves to true on success. */
export function useFavourite(folderId: number | undefined) {
  const { alert } = useDialog();
  const { tried } = useStoredRows();
  return (packId: string, entry: PackEntry): Promise<boolean> =>
    tried('收藏失败', async () => {
      const favourite = favouriteOf(packId, entry);
      await desk.kb.saveEntry(favourite);
      if (folderId) await desk.kb.moveToFolder(favourite.id, folderId);
      const folders = await desk.kb.listFolders();
      desk.track.event('kb_collect_entry', { packId, folder: folderId ? 1 : 0 });
      void alert(`已收藏到「我的收藏」${folders.length > 0 ? '' : '（无目录，先建目录可分拣）'}`);
    });
}
