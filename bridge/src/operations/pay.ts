/*
 * Declares the online calls about coins, transfers and bought assets. Each one turns positional
 * arguments into named input fields and reads the reply with a form from the records, so pages get
 * checked values and not the raw reply.
 */
import { ifGiven, list, rows } from '../forms';
import { assetProduct, assetProductPage, bookToc, myAssetRow } from '../records/assets';
import type { AssetType } from '../records/assets';
import {
  creditBalance,
  creditSummary,
  creditTransaction,
  recordsOf,
  transferResult,
} from '../records/pay';
import { online, paged } from '../service/declare';

/**
 * A retry of `transferSettleToBalance` has to repeat its `requestNo`, as a new one stands for
 * another transfer. `assetProductsPage(type)` asks for page 1 with 12 products; the default `{}`
 * is needed because taking fields out of undefined would throw. In `transactions`, an empty text
 * for `amount` or `total` is read as undefined, not as 0.
 */
export const pay = {
  balance: online('GET /user/credit/balance').answers(creditBalance),
  creditSummary: online('GET /user/credit/summary').answers(creditSummary),
  /** `transTypes` are codes joined by commas. */
  transactions: online(
    'GET /user/credit/transactions',
    (page?: number, pageSize?: number, transTypes?: string) => ({
      ...paged(page, pageSize),
      transTypes,
    }),
  ).answers(recordsOf(list(creditTransaction))),
  /** The service carries out one transfer for each request number. */
  transferSettleToBalance: online(
    'POST /user/credit/transferToBalance',
    (amount: number, requestNo: string) => ({ amount, requestNo }),
  ).answers(transferResult),
  assetProducts: online('GET /user/asset/products', (type: AssetType) => ({
    type,
  })).answers(rows(assetProduct)),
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
  ).answers(assetProductPage),
  assetBookToc: online(
    'GET /user/asset/book/toc',
    (assetId: string) => ({ assetId }),
    30_000,
  ).answers(ifGiven(bookToc, null)),
  myAssets: online('GET /user/asset/mine').answers(rows(myAssetRow)),
};
