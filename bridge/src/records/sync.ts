import type { DateType, MonthType } from './persons';

/** A problem with one person that the upload has found. */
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
  /** Uploaded persons whose eight characters contained blanks, which were removed. */
  cleaned: number;
  issues: UploadIssue[];
  /** Reported because the service keeps only one person for each name. */
  duplicates?: DuplicateNames;
  /** Persons with a `PersonDifference`; neither side was changed. */
  differing: number;
}

export interface SyncPullResult {
  imported: number;
  /** Persons who were already on this computer. */
  skipped: number;
  total: number;
  /** Persons with a `PersonDifference`; neither side was changed. */
  differing: number;
}

/** The fields of a person that are synchronised and can be edited. */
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

/** A person whose data here differ from those in the account. */
export interface PersonDifference {
  uid: string;
  /** The service's id for the person. */
  fateCode: string;
  /** Matched by name only, as the service does; they may be two different persons. */
  isNamesake: boolean;
  local: PersonVersion;
  cloud: PersonVersion;
}

export interface PersonComparison {
  /** The open archive was last synced with another account than the present one. */
  isOfOtherAccount: boolean;
  /** The account has nobody of those who were uploaded from this archive. */
  isEmptied: boolean;
  differences: PersonDifference[];
}

/** The user's choice. Ignored if either version has changed since the user saw it. */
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

/** A person whose notes were all deleted elsewhere, perhaps only because the person was deleted. */
export interface EmptiedPerson {
  uid: string;
  name: string;
  /** `noteTime` is the time of the deletion, in milliseconds. */
  notes: { noteUid: string; noteTime: number }[];
}

/** Notes of one person that were changed or deleted in the account since this archive had them. */
export interface OutdatedNotes {
  name: string;
  /** Their `noteUid`s. */
  notes: string[];
}

export interface NoteSyncResult {
  counts: NoteSyncCounts;
  /** Notes whose person is not on this computer. */
  homeless: number;
  /** The notes of these persons stay on this computer until the user decides. */
  emptied: EmptiedPerson[];
}

export interface NoteSyncPreflight {
  needConsent: boolean;
  counts: NoteSyncCounts;
  /** Notes whose person is not on this computer. */
  homeless: number;
  /**
   * Only if the archive is an older one: the user decides whether these notes stay before anything is
   * synced.
   */
  outdated: OutdatedNotes[];
}
