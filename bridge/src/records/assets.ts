export type AssetType = 'BOOK' | 'ENTRY' | 'SKILL';

/** One row of the catalogue. */
export interface AssetProduct {
  assetType: AssetType;
  /** For books and entry packs this is also the id of the pack. */
  assetId: string;
  name: string;
  subtitle?: string;
  /** Markdown. */
  intro?: string;
  /** "OTHER" when empty. */
  category?: string;
  categoryDesc?: string;
  /** Only for entry packs. */
  entryCount?: number;
  /** How many charts a skill needs. */
  minCharts?: number;
}

interface AssetCategory {
  code: string;
  desc: string;
  /** The number of products of the requested kind in it. */
  count: number;
}

/** One page of the products of one kind. */
export interface AssetProductPage {
  list: AssetProduct[];
  /** Products in the chosen category; `typeTotal` counts all products of the kind. */
  total: number;
  typeTotal: number;
  /** The page size that the service has used. */
  pageSize: number;
  /** Only categories that have products of this kind. */
  categories: AssetCategory[];
}

export interface BookToc {
  name: string;
  chapterCount: number;
  chapters: { no: number; title: string; sectionCount: number }[];
}

/** A product that the user owns. Older rows have `assetName` instead of `name`. */
export type MyAssetRow = Omit<AssetProduct, 'name' | 'entryCount'> & {
  name?: string;
  assetName?: string;
};
