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
  /** For a note about a chart: a fingerprint of title, tags and text as the page has made them. */
  generated: StoredText;
}

/** A row of a list. The whole texts of thousands of entries would take too long. */
export interface KbEntryBrief extends Pick<
  KbEntryRow,
  'id' | 'source' | 'level' | 'section' | 'title' | 'tags' | 'fateUid'
> {
  /** The beginning of the user's own text: of a note its body, of an entry the annotation. */
  excerpt: string;
  /** Null if it is in no folder. Of several, which only other programs give it, the oldest. */
  folderId: number | null;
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
