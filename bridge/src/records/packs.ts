import {
  type Formed,
  flag,
  given,
  key,
  number,
  oneOf,
  optional,
  record,
  rows,
  text,
} from '../forms';

/** An entry as its pack has it; older packs use other names for some of the fields. */
export interface RawPackEntry {
  id?: string;
  key?: string;
  entryCode?: string;
  bookTitle?: string;
  source?: string;
  section?: string | null;
  title?: string | null;
  originalText?: string | null;
  vernacularText?: string | null;
  tags?: string[];
  starNames?: string[];
  stars?: string[];
  palaceNames?: string[];
  palaces?: string[];
  patternNames?: string[];
  patterns?: string[];
  sihua?: string[];
}

export interface BookPara {
  /** Any other kind is shown as text. */
  kind: 'text' | 'quote' | 'note' | 'placeholder' | 'image';
  text?: string;
  /** Images: an https address, or a path inside the pack. */
  src?: string;
  alt?: string;
  caption?: string;
  /** Width and height, which fix the image's proportions. */
  w?: number;
  h?: number;
}

export interface BookSection {
  id?: string;
  title?: string;
  /** Missing while the text is still being written. */
  paras?: BookPara[];
}

export interface BookChapter {
  no?: number;
  title?: string;
  sections?: BookSection[];
}

export interface PackBook {
  title?: string;
  chapters: BookChapter[];
}

/** A pack as the content source lists it. */
export type PackMeta = Formed<typeof packMeta>;

const packMeta = record({
  /** The same id as in the catalogue. */
  id: key,
  name: optional(text),
  fileName: text,
  dir: optional(text),
  /** Compared for equality only. */
  version: text,
  /** Bytes. */
  size: number,
  md5: text,
  kind: optional(oneOf('free')),
  /** Comes first in lists. */
  required: optional(flag),
  desc: optional(text),
  /** Number of chapters, and of entries. */
  book: optional(number),
  entries: optional(number),
});

export const packManifest = record({ packages: given(rows(packMeta)) });

/** `update`: another version is published than the installed one. */
export type PackStatus = 'installed' | 'update' | 'available';

export interface PackRow extends PackMeta {
  status: PackStatus;
  localVersion?: string;
}

export interface PackList {
  list: PackRow[];
  /** False while the content source is out of reach: then only installed packs are listed. */
  remoteOk: boolean;
}

/** 0 begun, 1 receiving, 2 checking, 3 installed, -1 failed. */
export type PackStage = 0 | 1 | 2 | 3 | -1;

export interface PackProgress {
  packId: string;
  /** A whole number up to 100. */
  percent: number;
  /** In bytes, including what an earlier attempt has received. */
  transferred: number;
  total: number;
  stage: PackStage;
  /** The download started by itself, not because the user asked for it. */
  silent: boolean;
  /** Set if the download failed. */
  error?: string;
  errorKind?: 'network' | 'http' | 'verify';
}

/** An automatic update that failed. */
export interface SilentFailure {
  packId: string;
  /** Checksum of the file that could not be downloaded. */
  md5: string;
  at: number;
  msg: string;
}

/** One record of the index of installed packs. */
export interface InstalledPack {
  id: string;
  fileName: string;
  dir?: string;
  version: string;
  size: number;
  md5: string;
  installedAt: string;
  /** It was not stored before 1.0.0. */
  kind?: 'free';
}
