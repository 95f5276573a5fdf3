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
  /** Nothing yet while the text is being prepared. */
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

/** One record of the index of installed packs. */
export interface InstalledPack {
  id: string;
  fileName: string;
  dir?: string;
  version: string;
  size: number;
  md5: string;
  installedAt: string;
  kind: 'free';
}
