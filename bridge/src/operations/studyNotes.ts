/*
 * Declares the requests for study notes, which can belong to a lesson.
 */
import { request } from '../declare';
import type { StudyNoteRow } from '../records/studyNotes';

/**
 * `listNotes` can be called without a person, unlike the one in `db`.
 */
export const study = {
  addNote: request<[personUid: string, content: string, lessonId?: string | null], StudyNoteRow>(),
  listNotes: request<[personUid?: string | null], StudyNoteRow[]>(),
  deleteNote: request<[id: number], void>(),
};
