import type { StoredText } from '@vondrel/bridge';

/** A row with a running id: a chat, a report or a skill. */
interface NumberedRow {
  id: number;
  createTime: StoredText;
}

/**
 * Whether both are the same row. Every database counts from 1, so in another database the same id
 * may be a different row.
 */
export const isSameRow = (held: NumberedRow, found: NumberedRow | null | undefined): boolean =>
  found?.id === held.id && found.createTime === held.createTime;
