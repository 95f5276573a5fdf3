import { open } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { Database } from 'better-sqlite3';
import { isDamage, openDrafts, putAside, readLocked } from './draftsFile';
import type { Texts } from './draftsFile';

const FILE = 'drafts.db';
/** The previous instance has the file locked while it is still closing its windows. */
const OPENING_PATIENCE_MS = 5000;
/** The pause between two flushes to the disk, since typing asks for one with every letter. */
const REST_MS = 250;

/**
 * Opens the store of input that isn't saved yet: texts by key. It has a file of its own, because
 * users pass their database on and exchange it. Each change is written at once, so that it survives
 * a crash, and then flushed to the disk, so that it survives a power cut.
 *
 * A damaged file is replaced by a new one with everything that can still be read; `onDamage` is then
 * called. While another program has the file locked, changes wait in memory for the next write.
 */
export function openKept(folder: string, onDamage = () => {}) {
  const file = join(folder, FILE);
  let texts = new Map<string, string>();
  /** Changes that could not be written yet, for example because the disk is full. */
  let unwritten = new Map<string, string | null>();
  let db: Database | undefined;
  let next: Promise<void> | undefined;
  let resting: Promise<unknown> = Promise.resolve();

  try {
    reach(OPENING_PATIENCE_MS);
  } catch (error) {
    console.error('[kept] 草稿文件无法打开：', error);
    if (!db) takeOver(readLocked(file));
  }

  function reach(patience: number): void {
    try {
      const opened = openDrafts(file, patience);
      db = opened.db;
      takeOver(opened.texts);
    } catch (error) {
      if (!isDamage(error)) throw error;
      renew(error);
    }
  }

  /** What has changed since the start is newer than the file. */
  function takeOver(stored: Texts): void {
    texts = new Map(stored);
    for (const [key, text] of unwritten) {
      texts.delete(key);
      if (text !== null) texts.set(key, text);
    }
  }

  function renew(damage: unknown): void {
    console.error('[kept] 草稿文件已损坏：', damage);
    db?.close();
    db = undefined;
    takeOver([...putAside(file), ...texts]);
    onDamage();
    unwritten = new Map(texts);
    db = openDrafts(file, 0).db;
    put(db);
  }

  function write(): void {
    if (!db) reach(0);
    try {
      if (db) put(db);
    } catch (error) {
      if (!isDamage(error)) throw error;
      renew(error);
    }
  }

  function put(into: Database): void {
    const insert = into.prepare('insert or replace into kept (key, text) values (?, ?)');
    const remove = into.prepare('delete from kept where key = ?');
    into.transaction(() => {
      for (const [key, text] of unwritten) {
        if (text === null) remove.run(key);
        else insert.run(key, text);
      }
    })();
    unwritten.clear();
  }

  async function force(): Promise<void> {
    await resting;
    next = undefined;
    const done = flush(`${file}-wal`);
    resting = done.catch(() => {}).then(() => pause(REST_MS, undefined, { ref: false }));
    await done;
  }

  return {
    /** By key, the latest last. */
    all: () => Object.fromEntries(texts),

    textOf: (key: string) => texts.get(key),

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

async function flush(log: string): Promise<void> {
  const handle = await open(log, 'r+').catch((error: NodeJS.ErrnoException) => {
    // The database was closed meanwhile, and SQLite has flushed everything into the file.
    if (error.code !== 'ENOENT') throw error;
  });
  try {
    await handle?.datasync();
  } finally {
    await handle?.close();
  }
}
