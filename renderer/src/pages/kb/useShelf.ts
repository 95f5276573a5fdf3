import { errMsg } from '@vondrel/bridge';
import type { AssetProduct, PackList } from '@vondrel/bridge';
import { useRef, useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';
import { EMPTY_SHELF, type Shelf } from './shelf';

/** If the content source takes longer, the installed packs are shown meanwhile. */
const SLOW_MS = 1000;

/** The result of the last visit, so that the next one needn't wait for the content source. */
let known: Partial<Shelf> = {};

/** Undefined until the packs are known: with the catalogue alone no pack would seem installed. */
const latest = (): Shelf | undefined => known.rows && { ...EMPTY_SHELF, ...known };

/** The packs on this computer and at the content source, and what the catalogue offers. */
export function useShelf() {
  const { alert } = useDialog();
  const [shelf, setShelf] = useState(latest);
  const asked = useRef(0);

  const change = (part: Partial<Shelf>) => {
    known = { ...known, ...part };
    setShelf(latest());
  };

  const show = ({ list, remoteOk }: PackList) => change({ rows: list, remoteOk });

  /** Resolves to the new list, or to undefined if it couldn't be read. */
  async function refreshPacks(): Promise<PackList | undefined> {
    const run = ++asked.current;
    const slow = setTimeout(async () => {
      const here = await desk.pack.list(true).catch(() => undefined);
      if (run !== asked.current) return;
      // The request of a short earlier visit may have been answered only now.
      if (known.rows?.length) setShelf(latest());
      else if (here) show(here);
    }, SLOW_MS);
    try {
      const packs = await desk.pack.list();
      if (run === asked.current) show(packs);
      return packs;
    } catch (error) {
      change({ rows: known.rows ?? [] });
      void alert(`知识包列表获取失败：${errMsg(error)}`);
      return undefined;
    } finally {
      clearTimeout(slow);
    }
  }

  async function refreshCatalogue(): Promise<void> {
    const [books, entries] = await Promise.allSettled([
      desk.pay.assetProducts('BOOK'),
      desk.pay.assetProducts('ENTRY'),
    ]);
    const itemsOf = (answer: PromiseSettledResult<AssetProduct[]>) =>
      answer.status === 'fulfilled' ? (answer.value ?? []) : [];
    // Without the list of books, books and entry packs can't be told apart.
    const hasBooks = books.status === 'fulfilled';
    change({ offered: { books: itemsOf(books), entries: hasBooks ? itemsOf(entries) : [] } });
  }

  return { shelf, refreshPacks, refreshCatalogue };
}
