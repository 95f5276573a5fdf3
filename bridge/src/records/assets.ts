import {
  type Formed,
  id,
  ifGiven,
  key,
  list,
  number,
  optional,
  record,
  rows,
  text,
  words,
} from '../forms';

export type AssetType = 'BOOK' | 'ENTRY' | 'SKILL';

const aboutAsset = {
  /** An `AssetType`, or another kind that this version doesn't know yet. */
  assetType: words,
  /** For books and entry packs this is also the id of the pack. */
  assetId: key,
  subtitle: optional(text),
  /** Markdown. */
  intro: optional(text),
  /** "OTHER" when empty. */
  category: optional(text),
  categoryDesc: optional(text),
  /** How many charts a skill needs. */
  minCharts: optional(number),
};

/** One row of the catalogue. */
export type AssetProduct = Formed<typeof assetProduct>;

export const assetProduct = record({
  ...aboutAsset,
  name: words,
  /** Only for entry packs. */
  entryCount: optional(number),
});

const assetCategory = record({
  code: key,
  desc: words,
  /** The number of products of the requested kind in it. */
  count: ifGiven(number, 0),
});

/** One page of the products of one kind. */
export type AssetProductPage = Formed<typeof assetProductPage>;

export const assetProductPage = record({
  list: rows(assetProduct),
  /** Products in the chosen category; `typeTotal` counts all products of the kind. */
  total: ifGiven(number, 0),
  typeTotal: ifGiven(number, 0),
  /** The page size that the service has used. */
  pageSize: optional(number, 12),
  /** Only categories that have products of this kind. */
  categories: optional(rows(assetCategory), []),
});

export type BookToc = Formed<typeof bookToc>;

export const bookToc = record({
  name: words,
  chapterCount: optional(number),
  /** `no` is shown as it is, for example "第一章". */
  chapters: list(record({ no: optional(id, ''), title: words, sectionCount: optional(number, 0) })),
});

/** A product that the user owns. Older rows have `assetName` instead of `name`. */
export type MyAssetRow = Formed<typeof myAssetRow>;

export const myAssetRow = record({
  ...aboutAsset,
  name: optional(text),
  assetName: optional(text),
});
