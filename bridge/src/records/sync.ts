/** What the upload found wrong with one person. */
export interface UploadIssue {
  uid: string;
  name: string;
  /** `skip`: not uploaded; `warn`: uploaded without one of the fields. */
  kind: 'skip' | 'warn';
  /** A sentence for the user. */
  reason: string;
}

export interface DuplicateNames {
  /** How many names several persons bear. */
  groups: number;
  /** The persons who bear them. */
  count: number;
  /** The most frequent, three at most. */
  samples: { name: string; n: number }[];
}

export interface SyncPushResult {
  pushed: number;
  skipped: number;
  /** Sent persons whose eight characters lost blanks. */
  cleaned: number;
  issues: UploadIssue[];
  /** The service keeps one person a name. */
  duplicates?: DuplicateNames;
}

export interface SyncPullResult {
  imported: number;
  /** Here already. */
  skipped: number;
  total: number;
}

export interface NoteSyncCounts {
  uploaded: number;
  downloaded: number;
  /** Changed on both sides; the later version replaces the other one. */
  overwritten: number;
  /** The same on both sides. */
  skipped: number;
}

export interface NoteSyncPreflight {
  needConsent: boolean;
  counts: NoteSyncCounts;
}
