import { service } from '@vondrel/bridge';
import type { NoteSyncItem } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { deviceOf } from '../logins';
import { answer } from '../subject';
import type { Subject } from '../subject';

type StoredNote = Omit<NoteSyncItem, 'deleted'> & { deleted: number };

/** Compares the text too, because two computers may have changed a note within the same second. */
const isSame = (known: StoredNote, { note, deleted, noteTime }: NoteSyncItem) =>
  known.noteTime === noteTime && known.note === note && (known.deleted === 1) === deleted;

/**
 * Tells edits from renamings. An edit by the user changes the second of `noteTime`. If only the
 * note's person was renamed, the text stays and computers add just a few milliseconds.
 */
const secondOf = (noteTime: number | undefined) => Math.floor((noteTime ?? 0) / 1000);

const SEE = 'insert or replace into seen_note values (?, ?, ?)';

/** Notes that several computers of one account share. Of two versions the later one wins. */
export const notes: Subject = {
  tables: `
    create table if not exists shared_note (
      accountId integer not null,
      noteUid text not null,
      chartKey text not null,
      chartName text not null,
      note text not null,
      deleted integer not null,
      noteTime integer not null,
      primary key (accountId, noteUid)
    );
    create table if not exists shared_note_version (
      accountId integer not null,
      noteUid text not null,
      noteTime integer not null,
      primary key (accountId, noteUid, noteTime)
    );
    -- The version of a note that a computer has, as far as it has told.
    create table if not exists seen_note (
      device text not null,
      noteUid text not null,
      noteTime integer not null,
      primary key (device, noteUid)
    );`,

  answers: [
    answer(service.sync.notes, ({ db, input, user, headers }) => {
      const device = deviceOf(headers);
      const { upwards, downwards, counts } = compared(db, input.notes, user.id, device);
      if (input.dryRun) return counts;

      const put = db.prepare(
        `insert or replace into shared_note
         values (@accountId, @noteUid, @chartKey, @chartName, @note, @deleted, @noteTime)`,
      );
      const remember = db.prepare(
        'insert or ignore into shared_note_version values (@accountId, @noteUid, @noteTime)',
      );
      const see = db.prepare(SEE);
      for (const note of upwards) {
        const row = { ...note, accountId: user.id, deleted: note.deleted ? 1 : 0 };
        put.run(row);
        remember.run(row);
        see.run(device, note.noteUid, note.noteTime);
      }
      const merged = downwards.map((note) => ({ ...note, deleted: note.deleted === 1 }));
      return { ...counts, merged };
    }),
  ],
};

/**
 * Decides which notes are uploaded and which are downloaded. If a version is lost by that, the note
 * counts as overwritten.
 */
function compared(db: Database, sent: readonly NoteSyncItem[], accountId: number, device: string) {
  const stored = new Map(
    db
      .prepare<[number], StoredNote>(
        'select * from shared_note where accountId = ? order by noteTime, rowid',
      )
      .all(accountId)
      .map((note) => [note.noteUid, note]),
  );
  const seen = new Map(
    db
      .prepare<[string], [string, number]>(
        'select noteUid, noteTime from seen_note where device = ?',
      )
      .raw()
      .all(device),
  );
  const wasHere = db.prepare(
    `select 1 from shared_note_version
     where accountId = ? and noteUid = ? and noteTime / 1000 = ?`,
  );
  const see = db.prepare(SEE);
  const forget = db.prepare('delete from seen_note where device = ? and noteUid = ?');
  const upwards: NoteSyncItem[] = [];
  const downwards: StoredNote[] = [];
  const counts = { uploaded: 0, downloaded: 0, overwritten: 0, skipped: 0 };

  for (const note of sent) {
    const known = stored.get(note.noteUid);
    stored.delete(note.noteUid);
    if (known ? isSame(known, note) : note.deleted) {
      counts.skipped++;
      if (known) see.run(device, note.noteUid, note.noteTime);
    } else if (!known || known.noteTime < note.noteTime) {
      // Another computer wrote the stored version, and this computer may never have received it.
      const isLost =
        known &&
        known.note !== note.note &&
        !(known.deleted && note.deleted) &&
        secondOf(seen.get(note.noteUid)) !== secondOf(known.noteTime);
      counts[isLost ? 'overwritten' : 'uploaded']++;
      upwards.push(note);
    } else {
      forget.run(device, note.noteUid);
      // The version that was sent had never been stored here.
      const isLost =
        known.noteTime === note.noteTime ||
        !wasHere.get(accountId, note.noteUid, secondOf(note.noteTime));
      counts[isLost ? 'overwritten' : 'downloaded']++;
      downwards.push(known);
    }
  }
  for (const note of stored.values()) {
    if (note.deleted) continue;
    counts.downloaded++;
    downwards.push(note);
  }
  return { upwards, downwards, counts };
}
