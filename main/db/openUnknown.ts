import { closeSync, openSync, writeSync } from 'node:fs';
import type Database from 'better-sqlite3';
import { isStored, openArchive, TABLES } from './openArchive';

/**
 * Opens an archive that the user has not worked with before. Reads the whole file to make sure that
 * no page is used twice: reading might never end, and a change in one table would destroy another.
 */
export function openUnknown(path: string, options: Database.Options): Database.Database {
  let db = openArchive(path, options);
  try {
    const tables = db
      .prepare<[], string>("select name from sqlite_master where type = 'table'")
      .pluck()
      .all();
    const isPlain = tables.every((table) => isStored(db, table));
    if (!isPlain || usesPagesTwice(db)) {
      // If a file was copied while a program was writing, often only its list of free pages is
      // wrong. Without that list, these pages just stay unused.
      if (isOurs(db, isPlain)) {
        db.close();
        emptyFreeList(path);
        db = openArchive(path, options);
      }
      // A check or a copy of all tables also runs what a stranger's own tables calculate.
      const checked = isPlain
        ? tables
        : tables.filter((table) => TABLES.includes(table.toLowerCase()));
      if (checked.some((table) => usesPagesTwice(db, table)))
        throw new Error('这个库文件已损坏，可能使软件卡住，所以没有打开。请换用完好的备份');
      // Gives each table pages of its own.
      if (isPlain && usesPagesTwice(db)) db.exec('vacuum');
    }
    refuseLargeIds(db);
    return db;
  } catch (err) {
    db.close();
    throw err;
  }
}

/**
 * Ends the log beside the file, so that the file can be changed directly. Another program may be
 * working with it. A file that `isPlain` has a fault then, and can't be opened before that has ended.
 */
function isOurs(db: Database.Database, isPlain: boolean): boolean {
  try {
    db.pragma('journal_mode = delete');
    return true;
  } catch (err) {
    if (isPlain || (err as { code?: string }).code !== 'SQLITE_BUSY') throw err;
    return false;
  }
}

/** In one table SQLite lists only the first 100 faults, and the author could put others first. */
const MOST_FAULTS = 90;
const ALL_FAULTS = 2 ** 31 - 1;

function usesPagesTwice(db: Database.Database, table?: string): boolean {
  const scope = table === undefined ? ALL_FAULTS : `"${table.replaceAll('"', '""')}"`;
  const faults = db.pragma(`quick_check(${scope})`, { simple: true }) as string;
  const isCut = table !== undefined && faults.split('\n').length > MOST_FAULTS;
  return isCut || faults.includes('2nd reference to page');
}

/** Where a file's header names its first free page and says how many there are. */
const FREE_LIST = 32;

function emptyFreeList(path: string): void {
  const file = openSync(path, 'r+');
  try {
    writeSync(file, Buffer.alloc(8), 0, 8, FREE_LIST);
  } finally {
    closeSync(file);
  }
}

/**
 * JavaScript rounds numbers above twice this one, so that a change would reach another row. Half of
 * that leaves room for new rows.
 */
export const LARGEST_ID = 2 ** 52;

function refuseLargeIds(db: Database.Database): void {
  const hasId = db.prepare("select 1 from pragma_table_info(?) where name = 'id'");
  for (const table of TABLES.filter((name) => hasId.get(name))) {
    // Some tables have texts as ids, and SQLite would compare these with the numbers as texts.
    const large = `select 1 from ${table} where id > ${LARGEST_ID} and typeof(id) = 'integer'
      union all select 1 from ${table} where id < -${LARGEST_ID} and typeof(id) = 'integer'`;
    if (isFound(db, large))
      throw new Error(
        '这个库文件里有编号过大的记录，修改时会改到别的记录，所以没有打开。请换用完好的备份',
      );
  }
}

/** False if the place where the row would be is damaged. */
function isFound(db: Database.Database, query: string): boolean {
  try {
    return db.prepare(query).get() !== undefined;
  } catch {
    return false;
  }
}
