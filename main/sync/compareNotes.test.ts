/*
 * Runs `compareNotes` on one archive note at a time, paired with at most one account note. Each
 * table row overrides a few fields of the local note and names the one list that must receive it,
 * or undefined if no list may. Times are whole seconds around a common version, so a row shows
 * which side moved on since then.
 */
import type { NoteRow, NoteSyncItem } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { compareNotes } from './compareNotes';

/** Versions, one second after another; the last one in common is from second 5. */
const at = (second: number) => second * 1000;
const COMMON = at(5);
const OLDER = 'aaaaaaaa-aaaa-5aaa-aaaa-aaaaaaaaaaaa';

type Here = Partial<NoteRow>;
type There = Partial<NoteSyncItem> | undefined;

const same: Here = { note: '五', noteTime: COMMON, syncedTime: COMMON };
const edited: Here = { note: '七', noteTime: at(7), syncedTime: COMMON };
const deleted: Here = { note: '', noteTime: at(7), syncedTime: COMMON, deleted: 1 };
/**
 * Without a synced time the common second is 0, so second 7 counts as a change.
 */
const isNew: Here = { note: '七', noteTime: at(7), syncedTime: null };
/**
 * This uid has to pass `isOlderNote`: then `noteTime` stands in for the missing synced time, and 5
 * > 5 is no change. Otherwise the last row would give 'clashing'.
 */
const older: Here = { noteUid: OLDER, note: '五', noteTime: COMMON, syncedTime: null };
const stored = { note: '五', noteTime: COMMON };
const later = { note: '九', noteTime: at(9) };
const between = { note: '六', noteTime: at(6) };

// The renamed note has 5002 ms, which still falls in second 5, so it counts as unchanged.
test.each<[string, Here, There, string | undefined]>([
  ['unchanged on both sides', same, stored, undefined],
  ['unchanged here, changed there', same, later, 'outdated'],
  ['unchanged here, deleted there', same, undefined, 'outdated'],
  ['changed here, unchanged there', edited, stored, 'replaced'],
  ['changed on both sides, last there', edited, later, 'clashing'],
  ['changed on both sides, last here', edited, between, 'clashing'],
  ['changed on both sides within a second', edited, { note: '七，又', noteTime: at(7) }, 'tied'],
  ['changed to the same text', edited, { ...later, note: '七' }, undefined],
  ['changed to the same text within a second', edited, { note: '七', noteTime: at(7) }, undefined],
  ['changed here, deleted there', edited, undefined, 'missing'],
  [
    'changed here, but the last upload did not arrive',
    edited,
    { ...stored, noteTime: 1 },
    undefined,
  ],
  ['deleted here, unchanged there', deleted, stored, 'replaced'],
  ['deleted here, changed there', deleted, later, 'clashing'],
  [
    'deleted here, changed there within a second',
    deleted,
    { ...later, noteTime: at(7) },
    'clashing',
  ],
  ['deleted on both sides', deleted, undefined, undefined],
  ['deleted long ago, and brought back there', { ...deleted, syncedTime: at(7) }, later, undefined],
  ['new here', isNew, undefined, 'missing'],
  ['new here, but in the account through a copy of the file', isNew, later, 'clashing'],
  ['renamed here, changed there', { ...same, noteTime: COMMON + 2 }, later, 'outdated'],
  ["the older program's, in the account through a copy", older, later, 'outdated'],
])('a note that was %s', (_what, note, other, expected) => {
  const here = { noteUid: 'a', deleted: 0, ...note } as NoteRow;
  const there = other ? [[here.noteUid!, other as NoteSyncItem] as const] : [];
  const found = Object.entries(compareNotes([here], new Map(there)));
  // Collects the name of every list that isn't empty, so a note that lands in two lists fails as
  // well.
  expect(found.flatMap(([name, notes]) => (notes.length > 0 ? name : []))).toEqual(
    expected ? [expected] : [],
  );
});
