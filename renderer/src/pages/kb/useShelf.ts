import { errMsg } from '@vondrel/bridge';
import type { AssetProduct, PackList } from '@vondrel/bridge';
import { useRef, useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';
import { EMPTY_SHELF, type Shelf } from './shelf';

/** Whoever waits longer for the content source gets the books that are here. */
const SLOW_MS = 1000;

/** As the last visit left it, so that the next one need not wait for the content source. */
let known: Partial<Shelf> = {};

/** Missing until the packs are known: with the catalogue alone nothing would seem to be installed. */
const latest = (): Shelf | undefined => known.rows && { ...EMPTY_SHELF, ...known };

/** Packs on this computer and at the content source, beside what the catalogue offers. */
export function useShelf() {
  const { alert } = useDialog();
  const [shelf, setShelf] = useState(latest);
  const asked = useRef(0);

  const change = (part: Partial<Shelf>) => {
    known = { ...known, ...part };
    setShelf(latest());
  };

  const show = ({ list, remoteOk }: PackList) => change({ rows: list, remoteOk });

  /** Answers the new rows; nothing when they could not be had. */
  async function refreshPacks(): Promise<PackList | undefined> {
    const run = ++asked.current;
    const slow = setTimeout(async () => {
      const here = await desk.pack.list(true).catch(() => undefined);
      if (run !== asked.current) return;
      // The visit before, if it was short, may have had them only now.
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
    // Without the books nobody could tell them from entry packs.
    const hasBooks = books.status === 'fulfilled';
    change({ offered: { books: itemsOf(books), entries: hasBooks ? itemsOf(entries) : [] } });
  }

  return { shelf, refreshPacks, refreshCatalogue };
}
