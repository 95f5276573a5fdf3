/** A rectangle of the calling page, in its viewport coordinates. */
export interface PageRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface PictureRect extends PageRect {
  /** Image pixels for each CSS pixel; by default `PICTURE_DENSITY`. */
  density?: number;
}

export interface CaptureRequest extends PageRect {
  /** A part of the rectangle, relative to its top left corner. */
  crop?: PageRect;
  /** The kind of board, for the file name. */
  namePrefix?: string;
}

export interface CapturedImage {
  /** PNG. */
  dataUrl: string;
  /** The image's own size, which differs from the rectangle's by the screen's scale. */
  width: number;
  height: number;
}
