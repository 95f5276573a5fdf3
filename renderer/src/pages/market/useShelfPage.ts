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

/** Fills in the fields that the service leaves out. */
const wholeOf = (shelf: Partial<AssetProductPage>): AssetProductPage => ({
  list: shelf.list ?? [],
  total: shelf.total ?? 0,
  typeTotal: shelf.typeTotal ?? 0,
  pageSize: shelf.pageSize ?? 12,
  categories: shelf.categories ?? [],
});

/**
 * One page of the catalogue. The old page stays until an answer comes, and after a failure, because
 * its categories are shown meanwhile.
 */
export function useShelfPage({ kind, category, pageNo }: ShelfQuery) {
  const shelf = useOnline(
    async () => {
      const query = {
        ...(category !== CATEGORY_ALL && { category }),
        page: pageNo,
        pageSize: kind === 'BOOK' ? 50 : 12,
      };
      return wholeOf((await desk.pay.assetProductsPage(kind, query)) ?? {});
    },
    [kind, category, pageNo],
    { keepsOld: 'afterFailure' },
  );
  return { ...shelf, shelf: shelf.value ?? wholeOf({}) };
}
