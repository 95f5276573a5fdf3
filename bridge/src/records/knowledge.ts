import type { StoredText } from './persons';

/** `official` is a collected copy of a pack's entry, `self` the user's own note. */
export type KbLevel = 'official' | 'self' | 'personal';

export interface KbEntryRow {
  id: string;
  source: StoredText;
  refId: StoredText;
  level: KbLevel | null;
  section: StoredText;
  title: StoredText;
  body: StoredText;
  /** The user's annotation on the entry. */
  note: StoredText;
  /** This and the four below are names joined by commas. */
  starNames: StoredText;
  palaceNames: StoredText;
  patternNames: StoredText;
  sihua: StoredText;
  tags: StoredText;
  fateUid: StoredText;
  fromAiRecord: StoredText;
  createTime: StoredText;
  updateTime: StoredText;
}

/** Fields without value keep what is stored. */
export type KbEntryInput = { id: string } & Partial<
  Omit<KbEntryRow, 'id' | 'createTime' | 'updateTime'>
>;

export interface KbEntryQuery {
  source?: string | null;
  fateUid?: string | null;
  keyword?: string | null;
  folderId?: number | null;
}

export interface KbFolderRow {
  id: number;
  /** 0 for a folder at the top. */
  parentId: number;
  name: string;
  sortOrder: number;
  createTime: StoredText;
  updateTime: StoredText;
}

export interface MingpanTagRow {
  id: number;
  personUid: string;
  tag: string;
  /** `geju` for a pattern, or another kind such as `star` and `feature`. */
  kind: string;
  source: string;
  createTime: StoredText;
}

export interface PanSummaryRow {
  personUid: string;
  summary: StoredText;
  keywords: StoredText;
  updateTime: StoredText;
}
