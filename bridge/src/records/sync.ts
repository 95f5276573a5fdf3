import type { DateType, MonthType } from './persons';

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
  /** See `PersonDifference`; these stayed as they are on both sides. */
  differing: number;
}

export interface SyncPullResult {
  imported: number;
  /** Here already. */
  skipped: number;
  total: number;
  /** See `PersonDifference`; these stayed as they are on both sides. */
  differing: number;
}

/** What travels of a person and can be corrected. */
export interface PersonVersion {
  name: string;
  /** 1 male, 0 female. */
  gender: number;
  /** YYYY-MM-DD HH:MM in the calendar of `dateType`. */
  bornDate: string;
  dateType: DateType;
  monthType: MonthType;
  remark: string;
}

/** One person, but not the same here and in the account. */
export interface PersonDifference {
  uid: string;
  /** The service's number of the person. */
  fateCode: string;
  /** Only the name is the same, by which the service goes. They may be two persons. */
  isNamesake: boolean;
  local: PersonVersion;
  cloud: PersonVersion;
}

/** The user's answer. It counts only while both versions are still the ones that he saw. */
export interface SettledDifference extends PersonDifference {
  holds: 'local' | 'cloud';
}

export interface NoteSyncCounts {
  uploaded: number;
  downloaded: number;
  /** Changed on both sides; the later version replaces the other one. */
  overwritten: number;
  /** The same on both sides. */
  skipped: number;
}

/** All his notes were deleted elsewhere, perhaps only because he himself was. */
export interface EmptiedPerson {
  uid: string;
  name: string;
  /** With the time of each deletion, in milliseconds. */
  notes: { noteUid: string; noteTime: number }[];
}

export interface NoteSyncResult {
  counts: NoteSyncCounts;
  /** Notes whose person is not on this computer. */
  homeless: number;
  /** Their notes are still here, until the user has decided. */
  emptied: EmptiedPerson[];
}

export interface NoteSyncPreflight {
  needConsent: boolean;
  counts: NoteSyncCounts;
  /** Notes whose person is not on this computer. */
  homeless: number;
}
