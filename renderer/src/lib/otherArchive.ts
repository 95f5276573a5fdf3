import type { StoredText } from '@vondrel/bridge';

/** What the archive knows by a running number: a chat, a report, a skill. */
interface NumberedRow {
  id: number;
  createTime: StoredText;
}

/**
 * Whether both are the same thing. Each database counts from 1, so that in another one the number
 * that a page holds is somebody else's.
 */
export const isSameRow = (held: NumberedRow, found: NumberedRow | null | undefined): boolean =>
  found?.id === held.id && found.createTime === held.createTime;
