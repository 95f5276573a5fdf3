/*
 * The shape of a stored study note; its person and its lesson may be missing.
 */
import type { StoredText } from './persons';

export interface StudyNoteRow {
  id: number;
  personUid: StoredText;
  content: string;
  lessonId: StoredText;
  createTime: StoredText;
  updateTime: StoredText;
}
