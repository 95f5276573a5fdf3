/** A picture of a board in an exported document. */
export interface PlateFigure {
  /** PNG. */
  dataUrl: string;
  caption?: string;
  /** A board of 八字, which may be printed smaller than others. */
  isBazi?: boolean;
}

/** A document for export: heading and pictures, then the conversation or the notes. */
export interface ExportRequest {
  format: 'pdf' | 'html' | 'png';
  /** Only with `png`: the picture goes to the clipboard, and no file is asked for. */
  copyToClipboard?: boolean;
  title: string;
  subtitle?: string;
  charts: PlateFigure[];
  /** HTML; it goes into the document as it is. */
  bodyHtml: string;
  /** Its texts are in traditional characters. */
  isTraditional?: boolean;
  /** For the file's name; the title when absent. */
  defaultName?: string;
  /** Where the export began, for the usage figures. */
  scene: string;
}

/** Either the file that was written, or a picture on the clipboard. */
export interface ExportedDocument {
  filePath?: string;
  copied?: true;
  /** The size of the file or picture. */
  bytes: number;
}
