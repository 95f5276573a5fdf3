export interface KeptChange {
  key: string;
  /** Removed when null. */
  text: string | null;
}
