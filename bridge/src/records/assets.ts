export type AssetType = 'BOOK' | 'ENTRY' | 'SKILL';

/** One row of the catalogue. */
export interface AssetProduct {
  assetType: AssetType;
  /** Of a book or an entry pack also the id of its pack. */
  assetId: string;
  name: string;
  subtitle?: string;
  /** Markdown. */
  intro?: string;
  /** "OTHER" when empty. */
  category?: string;
  categoryDesc?: string;
  /** Of an entry pack. */
  entryCount?: number;
  /** How many charts a skill needs. */
  minCharts?: number;
}

interface AssetCategory {
  code: string;
  desc: string;
  /** How many rows of the kind it holds. */
  count: number;
}

/** One page of a shelf. */
export interface AssetProductPage {
  list: AssetProduct[];
  /** Rows of the chosen category; `typeTotal` counts the whole kind. */
  total: number;
  typeTotal: number;
  /** As the service has applied it. */
  pageSize: number;
  /** Those that hold rows of the kind. */
  categories: AssetCategory[];
}

export interface BookToc {
  name: string;
  chapterCount: number;
  chapters: { no: number; title: string; sectionCount: number }[];
}

/** What the user has of the catalogue; older rows have `assetName` instead of a name. */
export type MyAssetRow = Omit<AssetProduct, 'name' | 'entryCount'> & {
  name?: string;
  assetName?: string;
};
