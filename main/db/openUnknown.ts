import {
  accessSync,
  closeSync,
  constants,
  fstatSync,
  openSync,
  statSync,
  writeSync,
} from 'node:fs';
import type Database from 'better-sqlite3';
import { mayBeDamaged, noteState } from './asLeft';
import { dropCode, isStored, openUnchanged, TABLES } from './openArchive';

/** A page is in use and free, or in use twice, or can't be taken for new rows. */
const SPOILED = /2nd reference to page|Freelist: /;
const NOT_COUNTED = 'invalid page number';

/**
 * Opens an archive that the user has not worked with before. Reads the whole file to make sure that
 * no page is used twice: reading might never end, and a change in one table would destroy another.
 */
export function openUnknown(path: string, options: Database.Options): Database.Database {
  const isOwn = mayBeDamaged(path);
  let db = openUnchanged(path, options);
  try {
    const tables = db
      .prepare<[], string>("select name from sqlite_master where type = 'table'")
      .pluck()
      .all();
    const ours = tables.filter((table) => TABLES.includes(table.toLowerCase()));
    // A check or a copy of all tables also runs what a stranger's own tables calculate.
    const isPlain = tables.every((table) => isStored(db, table));
    const faults = isPlain ? faultsOf(db) : '';
    const isHarmful = !isPlain || overwritesRows(db, path, faults);
    // The start may be cut short, and then the file looks like a stranger's.
    if (isHarmful && isOwn) noteState(path, true);
    // Before anything is written: `dropCode` would already overwrite pages.
    if (isHarmful && isWritable(path) && isOurs(db, faults)) {
      const pageSize = db.pragma('page_size', { simple: true }) as number;
      db.close();
      mendHeader(path, pageSize);
      db = openUnchanged(path, options);
    }
    dropCode(db);
    const isMixed = !isPlain || (isHarmful && SPOILED.test(faultsOf(db)));
    const checked = isPlain ? tables : ours;
    const isEndless = isMixed && checked.some((table) => usesPagesTwice(db, table));
    if (isEndless && !isOwn)
      throw new Error('这个库文件已损坏，可能使软件卡住，所以没有打开。请换用完好的备份');
    // This frees pages, which another table must not be using.
    const isFindable =
      isPlain && (!isMixed || separateTables(db, isEndless)) && makeFindable(db, ours);
    refuseLargeIds(db);
    // The disk may have been full. The next start tries again.
    const isDamaged = isPlain
      ? !isFindable || (isFaulty(faults) && isFaulty(faultsOf(db)))
      : isEndless;
    if (isDamaged || isOwn) noteState(path, isDamaged);
    return db;
  } catch (err) {
    db.close();
    throw err;
  }
}

/** The other faults are pages that nothing uses. */
const isFaulty = (faults: string): boolean => /^(Tree|Freelist)/m.test(faults);

function isWritable(path: string): boolean {
  try {
    accessSync(path, constants.W_OK);
    return true;
  } catch {
    return false;
  }
}

/**
 * Ends the log beside the file, so that the file can be changed directly. Returns false if another
 * program is working with it. If the file counts too few pages, it can't be opened before that has
 * ended, because new rows would overwrite others.
 */
function isOurs(db: Database.Database, faults: string): boolean {
  try {
    db.pragma('journal_mode = delete');
    return true;
  } catch (err) {
    if (faults.includes(NOT_COUNTED) || (err as { code?: string }).code !== 'SQLITE_BUSY')
      throw err;
    return false;
  }
}

/** In one table SQLite lists only the first 100 faults, and the author could put others first. */
const MOST_FAULTS = 90;
const ALL_FAULTS = 2 ** 31 - 1;

/**
 * What is wrong with the pages of a table, or of the whole file. SQLite tells all of that at once and
 * only then reads the rows, which might never end.
 */
function faultsOf(db: Database.Database, table?: string): string {
  try {
    return db.pragma(`quick_check(${table ? quoted(table) : ALL_FAULTS})`, {
      simple: true,
    }) as string;
  } catch (err) {
    // The pages are in order, but a row can't be read.
    if (String((err as { code?: string }).code).startsWith('SQLITE_CORRUPT')) return '';
    throw err;
  }
}

const quoted = (name: string): string => `"${name.replaceAll('"', '""')}"`;

/**
 * Whether new rows would be written over others, or could not be saved. A page that the file lacks has
 * an invalid number, too, but nothing can mend that.
 */
function overwritesRows(db: Database.Database, path: string, faults: string): boolean {
  if (SPOILED.test(faults)) return true;
  const read = (name: string) => db.pragma(name, { simple: true }) as number;
  const counted = read('page_count') * read('page_size');
  return faults.includes(NOT_COUNTED) && counted < statSync(path).size;
}

function usesPagesTwice(db: Database.Database, table: string): boolean {
  const faults = faultsOf(db, table);
  return faults.split('\n').length > MOST_FAULTS || SPOILED.test(faults);
}

/** Gives each table pages of its own. Returns false if that fails, as at a row that can't be read. */
function separateTables(db: Database.Database, isEndless: boolean): boolean {
  try {
    db.exec('vacuum');
    return true;
  } catch (err) {
    // This passes, unlike a bad place on the disk, and until then a change in one table might destroy
    // rows of another. But a table that uses a page twice may be beyond repair, and the user would wait
    // in vain.
    const { code } = err as { code?: string };
    if (!isEndless && /^SQLITE_(FULL|BUSY|IOERR(?!_READ))/.test(String(code))) throw err;
    console.warn('[db] 数据库未能整理（不阻断启动）：', err);
    return false;
  }
}

/**
 * A row of these only holds a value. If one is there twice, a change would reach one row, and pages
 * would go on reading the other.
 */
const VALUES = ['settings', 'person_stat'];

/**
 * If a file was copied while a program was writing, some rows may be listed but not found: an index
 * lacks them, or they stand where SQLite doesn't look for them. Returns false if some still are.
 */
function makeFindable(db: Database.Database, tables: readonly string[]): boolean {
  // A text that is written anew must not stay in its former place, too, when the user deletes it.
  db.pragma('secure_delete = on');
  let isWhole = true;
  const indexes = db.prepare<[string], string>('select name from pragma_index_list(?)').pluck();
  for (const table of tables) {
    const succeeds = (work: () => unknown): boolean => {
      try {
        work();
        return true;
      } catch (err) {
        console.warn(`[db] ${table} 的顺序或索引未能修复（不阻断启动）：`, err);
        isWhole = false;
        return false;
      }
    };
    succeeds(() => {
      const fault = faultInOrder(db, table);
      const isToSort = fault === 'rows' || (fault && VALUES.includes(table));
      if (!fault || (isToSort && succeeds(() => sortRows(db, table)))) return;
      // A unique one fails if a row is there twice, but the others can be had.
      for (const index of indexes.all(table))
        succeeds(() => db.exec(`reindex main.${quoted(index)}`));
    });
  }
  return isWhole;
}

function faultInOrder(db: Database.Database, table: string): 'rows' | 'index' | undefined {
  const check = db.prepare<[], string>(`pragma integrity_check(${quoted(table)})`).pluck();
  for (const fault of check.iterate()) {
    if (fault.includes('out of order')) return 'rows';
    if (fault.includes(' index ')) return 'index';
  }
  return undefined;
}

/**
 * If a row is there twice, before and after a change, both stay, because either may have the text that
 * the user wants. The second one gets an identity of its own. If that can't be had, the table stays as
 * it was.
 */
function sortRows(db: Database.Database, table: string): void {
  const name = quoted(table);
  const columns = db
    .prepare<[string], { name: string; type: string; pk: number }>(
      'select name, type, pk from pragma_table_info(?)',
    )
    .all(table);
  const key = columns.find((column) => column.name === 'id' && column.pk === 1);
  const isNumber = key?.type.toLowerCase() === 'integer';
  const own = columns.flatMap((column) => {
    if (column === key && isNumber) return 'id = (select max(id) from temp.sorted) + rowid';
    // Persons and cases are found by their uid. A note gets a new one while the file is opened.
    if (column === key || column.name === 'uid')
      return `${column.name} = ${column.name} || '_' || rowid`;
    return column.name === 'noteUid' ? 'noteUid = null' : [];
  });
  db.transaction(() => {
    db.exec(`create temp table sorted as
      select distinct * from main.${name} not indexed order by +rowid`);
    if (key)
      db.exec(`update temp.sorted set ${own.join(', ')}
        where rowid not in (select min(rowid) from temp.sorted group by id)`);
    db.exec(`
      delete from main.${name};
      insert ${VALUES.includes(table) ? 'or replace' : ''} into main.${name}
        select * from temp.sorted order by rowid;
      drop table temp.sorted`);
  })();
}

/** Where a file's header counts its pages, names the first free one and says how many are free. */
const PAGE_COUNTS = 28;

/**
 * If a file was copied while a program was writing, often only its header is wrong. It counts too few
 * pages, so that new rows would overwrite the last ones, or its list of free pages names others.
 * Without that list, these pages just stay unused.
 */
function mendHeader(path: string, pageSize: number): void {
  const file = openSync(path, 'r+');
  try {
    const counts = Buffer.alloc(12);
    // SQLite opens no file that is shorter than the header says.
    counts.writeUInt32BE(Math.ceil(fstatSync(file).size / pageSize));
    writeSync(file, counts, 0, counts.length, PAGE_COUNTS);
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
