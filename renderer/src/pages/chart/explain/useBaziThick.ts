import { useEffect } from 'react';
import { useApp } from '../../../app';
import { clearBaziThick, loadBaziThick, type PackReader } from './baziThick';

const reader: PackReader = {
  products: () => desk.pay.assetProducts('ENTRY'),
  entries: (assetId) => desk.pack.entries(assetId),
};

/** Keeps the texts of the entry packs loaded while a 八字 board is being studied. */
export function useBaziThick(tabId: string): void {
  const uid = useApp((app) => app.user?.uid);
  useEffect(() => {
    if (uid !== undefined) void loadBaziThick(reader);
  }, [uid, tabId]);
  useEffect(() => {
    if (uid === undefined) return undefined;
    let isStudied = true;
    const end = desk.pack.onProgress(({ stage }) => {
      if (stage !== 3) return;
      // A load in progress may have missed the new pack, so this loads again after it.
      void loadBaziThick(reader).then(() => {
        if (isStudied) void loadBaziThick(reader, true);
      });
    });
    return () => {
      isStudied = false;
      end();
      clearBaziThick();
    };
  }, [uid]);
}
