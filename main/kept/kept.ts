import { closeSync, fdatasync, openSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { promisify } from 'node:util';
import Database from 'better-sqlite3';

const FILE = 'drafts.db';
/** The previous instance has the file locked while it is still closing its windows. */
const OPENING_PATIENCE_MS = 5000;
/** The pause between two flushes to the disk, since typing asks for one with every letter. */
const REST_MS = 250;
/** Drafts about deleted charts would pile up, so each start keeps only the newest. */
const MOST_DRAFTS = 50;

const forceToDisk = promisify(fdatasync);

/**
 * Opens the store of input that isn't saved yet: texts by key. It has a file of its own, because
 * users pass their database on and exchange it. Each change is written at once, so that it survives
 * a crash, and then flushed to the disk, so that it survives a power cut.
 */
export function openKept(folder: string) {
  const file = join(folder, FILE);
  const texts = new Map<string, string>();
  /** Changes that could not be written yet, for example because the disk is full. */
  const unwritten = new Map<string, string | null>();
  let db = open(file);
  let log: number | undefined;
  let next: Promise<void> | undefined;
  let resting: Promise<unknown> = Promise.resolve();

  const rows = db?.prepare<[], { key: string; text: string }>('select * from kept order by rowid');
  for (const { key, text } of rows?.all() ?? []) texts.set(key, text);

  function write(): void {
    db ??= open(file);
    if (!db) throw new Error('草稿文件无法打开');
    const put = db.prepare('insert or replace into kept (key, text) values (?, ?)');
    const remove = db.prepare('delete from kept where key = ?');
    db.transaction(() => {
      for (const [key, text] of unwritten) {
        if (text === null) remove.run(key);
        else put.run(key, text);
      }
    })();
    unwritten.clear();
  }

  async function force(): Promise<void> {
    await resting;
    next = undefined;
    log ??= openSync(`${file}-wal`, 'r+');
    const done = forceToDisk(log);
    resting = done.catch(() => {}).then(() => pause(REST_MS, undefined, { ref: false }));
    await done;
  }

  return {
    /** By key, the latest last. */
    all: () => Object.fromEntries(texts),

    /** Without a text the key is removed. Resolves when the change is on the disk. */
    async keep(key: string, text: string | null): Promise<void> {
      texts.delete(key);
      unwritten.delete(key);
      if (text !== null) texts.set(key, text);
      unwritten.set(key, text);
      write();
      await (next ??= force());
    },

    close(): void {
      if (unwritten.size > 0) write();
      db?.close();
    },
  };
}

function open(file: string): Database.Database | undefined {
  try {
    return prepared(file);
  } catch (error) {
    console.error('[kept] 草稿文件无法打开：', error);
    const { code } = error as { code?: string };
    if (!code || !/^SQLITE_(CORRUPT|NOTADB)/.test(code)) return undefined;
  }
  try {
    renameSync(file, `${file}.damaged`);
    rmSync(`${file}-wal`, { force: true });
    return prepared(file);
  } catch (error) {
    console.error('[kept] 草稿文件无法新建：', error);
    return undefined;
  }
}

function prepared(file: string): Database.Database {
  closeSync(openSync(file, 'a', 0o600));
  const db = new Database(file, { timeout: OPENING_PATIENCE_MS });
  try {
    db.pragma('locking_mode = exclusive');
    db.pragma('journal_mode = wal');
    // SQLite would block the process while it flushes each change; `force` does it asynchronously.
    db.pragma('synchronous = normal');
    db.exec('create table if not exists kept (key text primary key, text text not null)');
    db.prepare(
      `delete from kept where key like 'draft:%' and rowid not in
        (select rowid from kept where key like 'draft:%' order by rowid desc limit ?)`,
    ).run(MOST_DRAFTS);
    return db;
  } catch (error) {
    db.close();
    throw error;
  }
}
