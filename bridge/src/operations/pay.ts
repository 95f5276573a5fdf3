import type {
  AssetProduct,
  AssetProductPage,
  AssetType,
  BookToc,
  MyAssetRow,
} from '../records/assets';
import type {
  CreditBalance,
  CreditSummary,
  CreditTransaction,
  RecordsOf,
  TransferResult,
} from '../records/pay';
import { online, paged } from '../service/declare';

export const pay = {
  balance: online('GET /user/credit/balance').answers<CreditBalance>(),
  creditSummary: online('GET /user/credit/summary').answers<CreditSummary>(),
  /** `transTypes` are codes joined by commas. */
  transactions: online(
    'GET /user/credit/transactions',
    (page?: number, pageSize?: number, transTypes?: string) => ({
      ...paged(page, pageSize),
      transTypes,
    }),
  ).answers<RecordsOf<CreditTransaction>>(),
  /** The service carries out one transfer for each request number. */
  transferSettleToBalance: online(
    'POST /user/credit/transferToBalance',
    (amount: number, requestNo: string) => ({ amount, requestNo }),
  ).answers<TransferResult>(),
  assetProducts: online('GET /user/asset/products', (type: AssetType) => ({
    type,
  })).answers<AssetProduct[]>(),
  assetProductsPage: online(
    'GET /user/asset/products/page',
    (
      type: AssetType,
      {
        category,
        page = 1,
        pageSize = 12,
      }: { category?: string; page?: number; pageSize?: number } = {},
    ) => ({ type, category, page, pageSize }),
  ).answers<Partial<AssetProductPage> | null>(),
  assetBookToc: online(
    'GET /user/asset/book/toc',
    (assetId: string) => ({ assetId }),
    30_000,
  ).answers<BookToc | null>(),
  myAssets: online('GET /user/asset/mine').answers<MyAssetRow[] | null>(),
};
