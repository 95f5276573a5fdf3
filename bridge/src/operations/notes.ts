/*
 * Declares the requests for a person's notes, which become members of `db`.
 */
import { request } from '../declare';
import type { NoteCountRow, NoteRow } from '../records/notes';
import type { Maybe } from '../results';

/**
 * `saveNote` can resolve to nothing, so callers can't rely on a row.
 */
export const notes = {
  listNotes: request<[personUid: string], NoteRow[]>(),
  saveNote: request<[personUid: string, note: string, noteId?: number | null], Maybe<NoteRow>>(),
  deleteNote: request<[noteId: number], void>(),
  listNoteCounts: request<[], NoteCountRow[]>(),
};
