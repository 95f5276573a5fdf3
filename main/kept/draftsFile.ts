import { closeSync, copyFileSync, existsSync, openSync, renameSync, rmSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { openSafely } from '../db/openSafely';

/**
 * Drafts about deleted charts would pile up, so each start keeps only the newest. The number is far
 * above what users leave unsaved, because changes of notes may wait here for years.
 */
const MOST_DRAFTS = 1000;

/** Keys and texts, the latest last. */
export type Texts = [key: string, text: string][];

/**
 * Opens the file and reads it. Waits `patience` milliseconds for a program that has locked it, such
 * as the previous instance, but not for one that only reads.
 */
export function openDrafts(file: string, patience: number): { db: Database; texts: Texts } {
  for (const locking of ['exclusive', 'normal'] as const) {
    try {
      return prepared(file, 0, locking);
    } catch (error) {
      if (!codeOf(error).startsWith('SQLITE_BUSY')) throw error;
    }
  }
  return prepared(file, patience, 'exclusive');
}

function prepared(file: string, patience: number, locking: 'exclusive' | 'normal') {
  closeSync(openSync(file, 'a', 0o600));
  const db = openSafely(file, { timeout: patience });
  try {
    db.pragma(`locking_mode = ${locking}`);
    db.pragma('journal_mode = wal');
    // SQLite would block the process while it flushes each change.
    db.pragma('synchronous = normal');
    db.exec('create table if not exists kept (key text primary key, text text not null)');
    db.prepare(
      `delete from kept where key like 'draft:%' and rowid not in
        (select rowid from kept where key like 'draft:%' order by rowid desc limit ?)`,
    ).run(MOST_DRAFTS);
    const texts = db.prepare('select key, text from kept order by rowid').raw().all() as Texts;
    if (!texts.every(isWhole))
      throw Object.assign(new Error('草稿残缺'), { code: 'SQLITE_CORRUPT' });
    return { db, texts };
  } catch (error) {
    db.close();
    throw error;
  }
}

/** SQLite does not notice it if the middle of a long text is lost. There are zeros in its place. */
const isWhole = ([, text]: Texts[number]) => !text.includes('\0');

const codeOf = (error: unknown) => String((error as { code?: unknown }).code);

/** True if the file's content is damaged, false if the file is locked or the disk is full. */
export const isDamage = (error: unknown): boolean =>
  /^SQLITE_(CORRUPT|NOTADB|IOERR_READ)/.test(codeOf(error));

/** Renames a damaged file and its log, and returns the texts that can still be read. */
export function putAside(file: string): Texts {
  const aside = `${file}.damaged`;
  rmSync(logOf(aside), { force: true });
  renameSync(file, aside);
  if (existsSync(logOf(file))) renameSync(logOf(file), logOf(aside));
  return readable(aside);
}

/** Returns the texts of a file that another program has locked. */
export function readLocked(file: string): Texts {
  const copy = `${file}.copy`;
  try {
    copyFileSync(file, copy);
    if (existsSync(logOf(file))) copyFileSync(logOf(file), logOf(copy));
    const texts = readable(copy);
    for (const each of [copy, logOf(copy)]) rmSync(each, { force: true });
    return texts;
  } catch (error) {
    console.error('[kept] 草稿文件无法读取：', error);
    return [];
  }
}

const logOf = (file: string) => `${file}-wal`;

/** Reads from both ends, because reading stops at a damaged block. */
function readable(file: string): Texts {
  const found = new Map<number, [string, string]>();
  for (const order of ['asc', 'desc']) {
    let db: Database | undefined;
    try {
      db = openSafely(file);
      db.pragma('locking_mode = exclusive');
      const rows = db.prepare<[], [number, string, string]>(
        `select rowid, key, text from kept order by rowid ${order}`,
      );
      for (const [row, key, text] of rows.raw().iterate()) found.set(row, [key, text]);
    } catch {
      // What was read before is good.
    } finally {
      db?.close();
    }
  }
  return [...found]
    .sort(([a], [b]) => a - b)
    .map(([, text]) => text)
    .filter(isWhole);
}
