import { errMsg } from '@vondrel/bridge';
import type { PackBook, PackProgress } from '@vondrel/bridge';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';

/** The state of a book's pack. An `outdated` one is installed, but has no readable text. */
export type PackState = 'unpublished' | 'available' | 'outdated' | 'ready';

interface Loaded {
  book?: PackBook;
  /** Undefined until it is known. */
  pack?: PackState;
  /** True if the text is not on this computer; undefined until that is known. */
  isMissing?: boolean;
  packName: string;
  hasUpdate: boolean;
  entryCount: number;
  error: string;
}

const NOTHING: Loaded = { packName: '', hasUpdate: false, entryCount: 0, error: '' };

const OUT_OF_REACH = '内容包状态获取失败（离线且未安装内容包时无法阅读）';

/** Loads a book and reports each part as soon as it is known. Never rejects. */
async function loadBook(id: string, tell: (part: Partial<Loaded>) => void): Promise<void> {
  // The list waits for the content source, so the installed book is read meanwhile.
  const listing = desk.pack.list().catch(() => undefined);
  try {
    const book = await desk.pack.book(id);
    tell(book ? { book, pack: 'ready', isMissing: false } : { isMissing: true });
    const answer = await listing;
    const row = answer?.list.find((pack) => pack.id === id);
    if (row) {
      const { name = '', entries = 0, status } = row;
      const pack = book ? 'ready' : status === 'available' ? 'available' : 'outdated';
      tell({ pack, packName: name, entryCount: entries, hasUpdate: status === 'update' });
    } else if (!book) {
      // Without the content source it is unknown whether the book was published.
      tell(answer?.remoteOk ? { pack: 'unpublished' } : { error: OUT_OF_REACH });
    }
  } catch (error) {
    tell({ error: errMsg(error) });
  }
}

/** The text of a book, read from its pack, which can be downloaded or updated here. */
export function useBook(assetId: string | undefined) {
  const { alert } = useDialog();
  const [state, setState] = useState(NOTHING);
  const [isDownloading, setDownloading] = useState(false);
  const [percent, setPercent] = useState<number>();
  const isOpen = useRef(true);
  const change = useCallback(
    (part: Partial<Loaded>) => setState((now) => ({ ...now, ...part })),
    [],
  );

  useEffect(() => {
    isOpen.current = true;
    if (assetId) void loadBook(assetId, change);
    return () => {
      isOpen.current = false;
    };
  }, [assetId, change]);

  async function doDownload(): Promise<void> {
    if (!assetId) return;
    const isReading = state.pack === 'ready';
    setDownloading(true);
    change({ error: '' });
    const end = desk.pack.onProgress((progress: PackProgress) => {
      if (progress.packId === assetId)
        setPercent(progress.stage === -1 ? undefined : progress.percent);
    });
    try {
      await desk.pack.download(assetId);
      await loadBook(assetId, change);
    } catch (error) {
      const text = errMsg(error);
      if (!isReading) change({ error: text });
      else if (isOpen.current) void alert(`更新失败：${text}`);
    }
    end();
    setPercent(undefined);
    setDownloading(false);
  }

  return {
    ...state,
    isDownloading,
    percent,
    reload: () => {
      change({ error: '' });
      if (assetId) void loadBook(assetId, change);
    },
    doDownload: () => void doDownload(),
  };
}
