/*
 * Checks how note drafts move between the keys of unsaved boards and saved cases, and how several
 * begun texts wait for one another. The first four tests go through the stored drafts, where a
 * read by readNoteDraft also moves or copies entries, so the order of the calls matters. The last
 * test stores nothing and passes each result of editNote and nextNote on by hand.
 */
import { beforeEach, expect, test } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import {
  editNote,
  keepNoteDraft,
  nextNote,
  type NoteDraft,
  notePanelKeyOf,
  readNoteDraft,
} from './noteDraft';

beforeEach(() => void fakePage());

/**
 * The draft carries its scopeKey because a read without a uid looks for a case's draft by that
 * value.
 */
const type = (uid: string | undefined, scopeKey: string) =>
  keepNoteDraft(notePanelKeyOf(uid, scopeKey), { text: '半句', scopeKey });

test('a draft beside a board stays with it when the board is saved as a case', () => {
  type(undefined, 'q-1');
  expect(readNoteDraft('case', 'q-1').text).toBe('半句');
});

test('each board of a deleted case keeps a copy of the draft until it is cleared', () => {
  type('case', 'q-1');
  const shown = readNoteDraft('case', 'q-2');
  expect(readNoteDraft(undefined, 'q-1').text).toBe('半句');
  expect(readNoteDraft(undefined, 'q-2', shown).text).toBe('半句');
  // The database with the case was opened again.
  keepNoteDraft(notePanelKeyOf(undefined, 'q-1'), { text: '半句，整句', scopeKey: 'q-1' });
  // The case still has 半句 and the board 半句，整句. The shorter text is part of the longer one, so
  // joining them keeps only the longer.
  expect(readNoteDraft('case', 'q-1').text).toBe('半句，整句');
  keepNoteDraft(notePanelKeyOf(undefined, 'q-2'), { text: '', scopeKey: 'q-2' });
  expect(readNoteDraft(undefined, 'q-2').text).toBe('');
});

test('a case and a board with another hour have separate drafts', () => {
  type('case', 'q-1');
  expect(readNoteDraft(undefined, 'q-1 14:30').text).toBe('');
  type(undefined, 'q-1 14:30');
  expect(readNoteDraft('case', 'q-1').text).toBe('半句');
  expect(readNoteDraft(undefined, 'q-1 14:30').text).toBe('半句');
});

test('a case that is saved with another hour joins the drafts of both boards', () => {
  const type = (uid: string | undefined, scopeKey: string, text: string, noteId?: number) =>
    keepNoteDraft(notePanelKeyOf(uid, scopeKey), { text, scopeKey, ...(noteId && { noteId }) });
  type('case', 'q-1', '甲');
  type(undefined, 'q-1 14:30', '乙');
  expect(readNoteDraft('case', 'q-1 14:30').text).toBe('甲\n乙');
  type('case', 'q-1', '改到一半', 7);
  type(undefined, 'q-1 16:30', '丙');
  // Note 7 is being changed, so 丙 must not get into its text and waits in `begun`.
  expect(readNoteDraft('case', 'q-1 16:30')).toMatchObject({ text: '改到一半', begun: '丙' });
});

test('changes of several notes wait for one another, and the new note for all', () => {
  const [a, b] = [
    { id: 1, noteUid: 'a', note: '甲' },
    { id: 2, noteUid: 'b', note: '乙' },
  ];
  const typeInto = (draft: NoteDraft, text: string) => ({ ...draft, text });
  let draft = typeInto(editNote({ text: '新的半句' }, a, false), '甲，改到一半');
  draft = typeInto(editNote(draft, b, true), '乙，改了');
  // 编辑 on a changed note goes on with the change.
  expect(editNote(draft, a, true)).toMatchObject({ text: '甲，改到一半', from: '甲', noteId: 1 });
  draft = nextNote(draft);
  expect(draft).toMatchObject({ text: '甲，改到一半', noteId: 1 });
  // Nothing has been changed in this one.
  draft = nextNote(editNote(editNote(draft, b, true), b, true));
  // The text of b still equalled its `from`, so it was not put among the waiting changes.
  expect(draft).toMatchObject({ text: '甲，改到一半', noteId: 1 });
  expect(nextNote(draft)).toEqual({ text: '新的半句' });
});
