/** A book, an entry pack or a skill of the user, and whether it lies on this computer. */
export interface MaterialItem {
  assetId: string;
  kind: 'entry' | 'book' | 'skill';
  name: string;
  ready: boolean;
  /** Skills only. */
  version?: string;
  syncedAt?: string;
  /** Why it is not ready. */
  reason?: string;
}

export interface MaterialSyncResult {
  books: MaterialItem[];
  skills: MaterialItem[];
  /** How many are ready now. */
  fetched: number;
}
