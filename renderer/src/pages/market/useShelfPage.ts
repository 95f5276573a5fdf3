import { errMsg } from '@vondrel/bridge';
import type { AssetProductPage, AssetType } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useApp } from '../../app';

export interface ShelfQuery {
  kind: AssetType;
  /** A code of the service, or `CATEGORY_ALL`. */
  category: string;
  /** Counted from 1. */
  pageNo: number;
}

/** Means no filter. The service doesn't know this code. */
export const CATEGORY_ALL = 'ALL';

/** Fills in the fields that the service leaves out. */
const wholeOf = (shelf: Partial<AssetProductPage>): AssetProductPage => ({
  list: shelf.list ?? [],
  total: shelf.total ?? 0,
  typeTotal: shelf.typeTotal ?? 0,
  pageSize: shelf.pageSize ?? 12,
  categories: shelf.categories ?? [],
});

/**
 * One page of the catalogue, read again when a user signs in or out. The old page stays until an
 * answer comes, and after a failure. A late answer to an older query is dropped.
 */
export function useShelfPage({ kind, category, pageNo }: ShelfQuery) {
  const uid = useApp((app) => app.user?.uid);
  const [tries, setTries] = useState(0);
  const [answer, setAnswer] = useState({ to: '', shelf: wholeOf({}), error: '' });
  const asked = [kind, category, pageNo, uid, tries].join(' ');

  useEffect(() => {
    let isLatest = true;
    const query = {
      ...(category !== CATEGORY_ALL && { category }),
      page: pageNo,
      pageSize: kind === 'BOOK' ? 50 : 12,
    };
    desk.pay.assetProductsPage(kind, query).then(
      (shelf) => {
        if (isLatest) setAnswer({ to: asked, shelf: wholeOf(shelf ?? {}), error: '' });
      },
      (error: unknown) => {
        if (isLatest) setAnswer(({ shelf }) => ({ to: asked, shelf, error: errMsg(error) }));
      },
    );
    return () => {
      isLatest = false;
    };
  }, [asked, kind, category, pageNo]);

  return {
    shelf: answer.shelf,
    error: answer.error,
    isLoading: answer.to !== asked,
    reload: () => setTries(tries + 1),
  };
}
