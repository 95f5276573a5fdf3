/*
 * Stores study notes by person and copies the existing ones into the knowledge base. The copying
 * runs in one transaction and is recorded in the settings, so a later call returns 0 at once. The
 * study notes themselves stay in their table.
 */
import type { StudyNoteRow } from '@vondrel/bridge';
import type { HandlersOf } from '../../lib/handlersOf';
import { changedRow } from '../changedRow';
import { getDb } from '../connection';
import { timeStamp } from '../stamps';
import { addKbEntryIfAbsent } from './knowledge';
import { getSetting, setSetting } from './settings';

const MIGRATED = 'kb.studynote.migrated';
const UNTITLED = '研习笔记';

export function addStudyNote(
  personUid: string,
  content: string,
  lessonId?: string | null,
): StudyNoteRow {
  const now = timeStamp();
  // A plain insert either returns its row or throws, so the result can't be undefined here.
  return changedRow<StudyNoteRow>(
    `insert into study_note (personUid, content, lessonId, createTime, updateTime)
     values (?, ?, ?, ?, ?) returning *`,
    personUid,
    content,
    lessonId ?? '',
    now,
    now,
  )!;
}

/** Without a person the 200 newest notes. */
function listStudyNotes(personUid?: string | null): StudyNoteRow[] {
  const db = getDb();
  // An empty uid counts as no person too.
  return personUid
    ? db
        .prepare<[string], StudyNoteRow>(
          'select * from study_note where personUid = ? order by id desc',
        )
        .all(personUid)
    : db.prepare<[], StudyNoteRow>('select * from study_note order by id desc limit 200').all();
}

function deleteStudyNote(id: number): void {
  getDb().prepare('delete from study_note where id = ?').run(id);
}

/** Copies the old study notes into the knowledge base, once; returns how many were copied. */
export function migrateStudyNotesToKb(): number {
  if (getSetting(MIGRATED) === '1') return 0;
  const db = getDb();
  // Newest first matters: the first note copied for a lesson takes the lesson's id.
  const notes = db.prepare<[], StudyNoteRow>('select * from study_note order by id desc');
  // Copies and mark are saved together. If one copy throws, the mark is not set either, and the
  // next call starts afresh.
  return db.transaction(() => {
    const copied = notes.all().filter(copyToKb).length;
    setSetting(MIGRATED, '1');
    return copied;
  })();
}

/**
 * The entry gets its id from the lesson. Of several notes on one lesson only the newest gets that
 * id; the others get theirs from their row.
 */
function copyToKb(note: StudyNoteRow): boolean {
  // 【甲】 乙 gives the title 甲 and the body 乙. Without such a heading the note is untitled and its
  // whole text becomes the body, as it does when nothing follows the heading.
  const [, heading = '', rest = ''] = /^【([^】]+)】([\s\S]*)$/.exec(note.content) ?? [];
  const now = timeStamp();
  const entry = {
    source: 'studynote',
    level: 'self' as const,
    title: heading.trim() || UNTITLED,
    body: rest.trim() || note.content,
    fateUid: note.personUid ?? '',
    createTime: note.createTime || now,
    updateTime: note.updateTime || now,
  };
  // If notes 7 and 5 belong to lesson a, 7 is copied first as note_study_a, and 5 falls through to
  // note_study_legacy_5. A note for which both attempts return false is not counted.
  return (
    (Boolean(note.lessonId) &&
      addKbEntryIfAbsent({ ...entry, id: `note_study_${note.lessonId}` })) ||
    addKbEntryIfAbsent({ ...entry, id: `note_study_legacy_${note.id}` })
  );
}

export const studyNoteHandlers: HandlersOf<'study'> = {
  addNote: (personUid, content, lessonId) => addStudyNote(personUid, content, lessonId ?? ''),
  listNotes: listStudyNotes,
  deleteNote: deleteStudyNote,
};
