import type { StoredText } from '@vondrel/bridge';

/** A row whose id is only unique within its database, such as a chat or a report. */
interface NumberedRow {
  id: number;
  createTime: StoredText;
}

/**
 * Tells whether both are the same row. Every database counts from 1, so in another database the
 * same id may be a different row.
 */
export const isSameRow = (held: NumberedRow, found: NumberedRow | null | undefined): boolean =>
  found?.id === held.id && found.createTime === held.createTime;
