/*
 * Builds the product lists and tables of contents that the service answers with. `productsOf`
 * joins the fixed catalogue with the rows of `added_product` and turns each into the form of the
 * bridge's types. `productPage` filters and cuts that list, while `tocOf` reads a published pack
 * directly. The table from `CATALOGUE_TABLES` must exist before products are added or listed.
 */
import type { AssetProduct, AssetProductPage, AssetType, BookToc } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { CATALOGUE, CATEGORIES } from './content';
import type { CatalogueItem } from './content';
import { publishedPack } from './packs';

/** A product as lists need it. Products that tests add have no more than this. */
type ShelfItem = Pick<CatalogueItem, 'assetType' | 'assetId' | 'name'> & Partial<CatalogueItem>;

export const CATALOGUE_TABLES = `
  create table if not exists added_product (
    assetId text primary key,
    assetType text not null,
    name text not null,
    category text
  );`;

/**
 * Only the name is required: it then serves as the id too, and the kind is BOOK. Adding an id
 * again replaces its row.
 */
export function addProduct(db: Database, item: Pick<ShelfItem, 'name'> & Partial<ShelfItem>): void {
  const { name, assetType = 'BOOK', assetId = name, category = null } = item;
  db.prepare('insert or replace into added_product values (?, ?, ?, ?)').run(
    assetId,
    assetType,
    name,
    category,
  );
}

/** All products of one kind, in the order of the catalogue. */
export function productsOf(db: Database, type: AssetType): AssetProduct[] {
  // A replaced row gets a new rowid, so that product moves to the end.
  const added = db.prepare<[], ShelfItem>('select * from added_product order by rowid').all();
  return [...CATALOGUE, ...added]
    .filter(({ assetType }) => assetType === type)
    .map((item) => productOf(db, item));
}

function productOf(db: Database, item: ShelfItem): AssetProduct {
  const { assetType, assetId, name, subtitle, intro, category, minCharts } = item;
  // Counted from the published pack, so an entry product without one has no `entryCount` at all.
  const entryCount =
    assetType === 'ENTRY' ? publishedPack(db, assetId)?.content.entries?.length : undefined;
  return {
    assetType,
    assetId,
    name,
    subtitle,
    intro,
    category: category ?? 'OTHER',
    categoryDesc: category ? CATEGORIES[category] : '其他',
    ...(entryCount !== undefined && { entryCount }),
    ...(minCharts !== undefined && { minCharts }),
  };
}

interface PageQuery {
  type: AssetType;
  category?: string;
  page: number;
  pageSize: number;
}

/** One page of the products of a kind, with the categories that have such products. */
export function productPage(db: Database, query: PageQuery): AssetProductPage {
  const products = productsOf(db, query.type);
  const rows = query.category
    ? products.filter(({ category }) => category === query.category)
    : products;
  // Zero and NaN become 12, -5 becomes 1 and 500 becomes 100.
  const pageSize = Math.min(Math.max(1, query.pageSize || 12), 100);
  // Pages count from 1: page 3 with 12 rows starts at index 24. A page beyond the end gives an
  // empty list.
  const start = (Math.max(1, query.page || 1) - 1) * pageSize;
  const order = [...Object.keys(CATEGORIES), 'OTHER'];
  // `total` follows the chosen category, for paging. `typeTotal` and `categories` ignore it, so
  // the other categories stay on offer.
  return {
    list: rows.slice(start, start + pageSize),
    total: rows.length,
    typeTotal: products.length,
    pageSize,
    categories: order.flatMap((code) => {
      const own = products.filter(({ category }) => category === code);
      return own[0] ? [{ code, desc: own[0].categoryDesc ?? code, count: own.length }] : [];
    }),
  };
}

/** Null if the book is announced but not published yet. */
export function tocOf(db: Database, assetId: string): BookToc | null {
  // A published pack that holds no book gives null too.
  const { name = '', book } = publishedPack(db, assetId)?.content ?? {};
  if (!book) return null;
  return {
    name,
    chapterCount: book.chapters.length,
    chapters: book.chapters.map(({ no, title = '', sections = [] }, place) => ({
      no: no ?? place + 1,
      title,
      sectionCount: sections.length,
    })),
  };
}
