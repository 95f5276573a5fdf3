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
