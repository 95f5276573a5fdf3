import type { StoredText } from './persons';

/** A note on a person or on a saved case. */
export interface NoteRow {
  id: number;
  personUid: StoredText;
  note: StoredText;
  createTime: StoredText;
  updateTime: StoredText;
  /** The note's identity on every device. */
  noteUid: StoredText;
  chartKey: StoredText;
  /** Version time in milliseconds; the later version wins. */
  noteTime: number | null;
  /** 1 marks a deleted note, which stays so that a sync does not bring it back. */
  deleted: number | null;
  syncName: StoredText;
  /** The `noteTime` that the note had when it was last sent to the account or received from it. */
  syncedTime: number | null;
}

export interface NoteCountRow {
  personUid: string;
  count: number;
}
