import type { AssetProductPage, AssetType } from '@vondrel/bridge';
import { useOnline } from '../../app';

export interface ShelfQuery {
  kind: AssetType;
  /** A code of the service, or `CATEGORY_ALL`. */
  category: string;
  /** Counted from 1. */
  pageNo: number;
}

/** Means no filter. The service doesn't know this code. */
export const CATEGORY_ALL = 'ALL';

const NOTHING: AssetProductPage = {
  list: [],
  total: 0,
  typeTotal: 0,
  pageSize: 12,
  categories: [],
};

/**
 * One page of the catalogue. The old page stays until an answer comes, and after a failure, because
 * its categories are shown meanwhile.
 */
export function useShelfPage({ kind, category, pageNo }: ShelfQuery) {
  const shelf = useOnline(
    () => {
      const query = {
        ...(category !== CATEGORY_ALL && { category }),
        page: pageNo,
        pageSize: kind === 'BOOK' ? 50 : 12,
      };
      return desk.pay.assetProductsPage(kind, query);
    },
    [kind, category, pageNo],
    { keepsOld: 'afterFailure' },
  );
  return { ...shelf, shelf: shelf.value ?? NOTHING };
}
