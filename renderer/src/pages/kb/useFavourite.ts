import { useDialog } from '../../ui/DialogProvider';
import { favouriteOf } from './kbRows';
import type { PackEntry } from './packEntry';
import { useStoredRows } from './useStoredRows';

/** Saves a copy of an entry, in the first folder if there is one. Resolves to true on success. */
export function useFavourite() {
  const { alert } = useDialog();
  const { tried } = useStoredRows();
  return (packId: string, entry: PackEntry): Promise<boolean> =>
    tried('收藏失败', async () => {
      const [folder] = await desk.kb.listFolders();
      const favourite = favouriteOf(packId, entry);
      await desk.kb.saveEntry(favourite);
      if (folder) await desk.kb.assignEntryToFolder(favourite.id, folder.id);
      desk.track.event('kb_collect_entry', { packId, folder: folder ? 1 : 0 });
      void alert(`已收藏到「我的收藏」${folder ? '' : '（无目录，先建目录可分拣）'}`);
    });
}
