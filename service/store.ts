/*
 * Opens or creates the database and builds the state that the subjects share. The tables of all
 * subjects are created before any samples run, so samples can write to the tables of other
 * subjects.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import type { SmsCodes } from './smsCodes';
import type { State } from './subject';
import { SUBJECTS } from './subjects';

/** Opens the service's database. Without a folder it is in memory. */
export function openStore(
  folder: string | undefined,
  others: { codes: SmsCodes; print: State['print'] },
): State {
  if (folder) mkdirSync(folder, { recursive: true, mode: 0o700 });
  const db = new Database(folder ? join(folder, 'service.db') : ':memory:');
  db.pragma('journal_mode = WAL');
  db.pragma('foreign_keys = ON');
  const state: State = {
    db,
    ...others,
    welcome(accountId) {
      for (const subject of Object.values(SUBJECTS)) subject.welcome?.(state, accountId);
    },
  };
  db.exec('create table if not exists sampled (subject text primary key)');
  for (const { tables } of Object.values(SUBJECTS)) if (tables) db.exec(tables);
  for (const [name, { samples }] of Object.entries(SUBJECTS)) {
    db.transaction(() => {
      // `changes` is 0 when the name is already recorded, so the samples are skipped. The mark
      // shares their transaction: if they fail, it is rolled back too, and the next start tries
      // again.
      const { changes } = db.prepare('insert or ignore into sampled values (?)').run(name);
      if (changes > 0) samples?.(state);
    })();
  }
  return state;
}
