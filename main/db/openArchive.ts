import type Database from 'better-sqlite3';
import { isAsLeft } from './asLeft';
import { refuseNewer } from './fileVersion';
import { openSafely } from './openSafely';
import { refuseEndlessContents } from './refuseEndlessContents';
import { SCHEMA_INDEXES, SCHEMA_TABLES } from './schema';

/** Dropping thousands would take minutes. */
const MOST_CODE = 100;
export const TABLES = [...SCHEMA_TABLES.matchAll(/exists (\w+)/g)].map(([, name]) => name!);

/** Opens an archive so that nothing in it runs. */
export function openArchive(path: string, options?: Database.Options): Database.Database {
  const db = openUnchanged(path, options);
  try {
    dropCode(db);
    return db;
  } catch (err) {
    db.close();
    throw err;
  }
}

/**
 * Opens an archive without writing into it. Until `dropCode` has been called, a change could run
 * what is in it. Throws if that can't be had, or if it isn't an archive that this version can read.
 */
export function openUnchanged(path: string, options?: Database.Options): Database.Database {
  const isKnown = isAsLeft(path);
  const db = openSafely(path, options);
  try {
    if (!isKnown) refuseEndlessContents(path, options);
    refuseNewer(db);
    refuseForeign(db);
    refuseReplacing(db);
    const isPlain = !deceives(db) && TABLES.every((table) => isStored(db, table));
    if (!isPlain || allCode(db).length > MOST_CODE) {
      throw new Error(
        '这个库文件带有会自动运行的计算，可能使软件卡住，所以没有打开。请把它移走，换用由本软件保存的库文件',
      );
    }
    return db;
  } catch (err) {
    db.close();
    // A start may look into another file before it opens the archive, and SQLite's errors name none.
    throw Object.assign(err as Error, { path });
  }
}

/** A table named `settings` proves nothing: many programs have one. */
function refuseForeign(db: Database.Database): void {
  const tables = db
    .prepare<[], string>(
      "select name from sqlite_master where type = 'table' and name not like 'sqlite_%'",
    )
    .pluck()
    .all();
  const isOurs = (table: string) => table !== 'settings' && TABLES.includes(table);
  if (tables.length > 0 && !tables.some(isOurs)) {
    throw new Error(
      '这是其他程序的数据库，里面没有命盘数据。请选择本软件或旧版 tarnel 的数据库文件',
    );
  }
}

/**
 * A table can be declared so that a new row deletes others, or gets lost without an error. The
 * schema has no such words.
 */
function refuseReplacing(db: Database.Database): void {
  const tables = db
    .prepare<[], string>(
      "select name from sqlite_master where type = 'table' and instr(lower(sql), 'conflict')",
    )
    .pluck()
    .all();
  if (tables.some((table) => TABLES.includes(table.toLowerCase()))) {
    throw new Error(
      '这个库文件在保存新内容时会自动删除原有内容，所以没有打开。请把它移走，换用由本软件保存的库文件',
    );
  }
}

/**
 * True if the file has a table named like the functions that describe tables. SQLite would ask that
 * one instead.
 */
const deceives = (db: Database.Database): boolean =>
  db.prepare("select 1 from sqlite_master where name like 'pragma!_%' escape '!'").get() !==
  undefined;

/**
 * False if rows are calculated when they are read or added, as in a view: the author of the file
 * can make that take minutes each time.
 */
export function isStored(db: Database.Database, table: string): boolean {
  // A virtual table has no page of its own.
  const kind = db
    .prepare<[string], number>(
      `select type = 'table' and rootpage > 0 from sqlite_master
       where name = ? collate nocase and type in ('table', 'view')`,
    )
    .pluck()
    .get(table);
  if (kind !== 1) return kind === undefined;
  // Asking the other kinds for their columns would already run them.
  const columns = db.prepare<[string], { hidden: number; dflt_value: string | null }>(
    'select hidden, dflt_value from pragma_table_xinfo(?)',
  );
  return columns
    .all(table)
    .every(({ hidden, dflt_value: value }) => !hidden && isPlainDefault(value ?? ''));
}

/** What a default may consist of: numbers, texts and the present time. */
const PLAIN_PARTS = [
  String.raw`[\s(),.+*|]|-(?!-)`,
  String.raw`\d[\w.]*(?![\w.])`,
  String.raw`x?'[^']*'|"[^"]*"`,
  String.raw`(?:null|true|false|current_time|current_date|current_timestamp)\b`,
  String.raw`(?:date|time|datetime|julianday|unixepoch|strftime|cast|as|int|integer)\b`,
];
const PLAIN_DEFAULT = new RegExp(`^(?:${PLAIN_PARTS.join('|')})*$`, 'i');

/** A single word is a text, too: `default new`. */
const isPlainDefault = (value: string): boolean =>
  PLAIN_DEFAULT.test(value) || /^[\w\P{ASCII}]+$/u.test(value);

interface Code {
  type: 'trigger' | 'index';
  name: string;
}

/** The columns that are unique in each table; saving relies on these. */
const UNIQUE = [
  ...SCHEMA_TABLES.split('create table').flatMap((text) =>
    [...text.matchAll(/(\w+) .*primary key|unique \((.+)\)/g)].map(
      ([, key, columns]) => `${/exists (\w+)/.exec(text)?.[1]}: ${key ?? columns}`,
    ),
  ),
  ...SCHEMA_INDEXES.flatMap(({ table, columns, unique }) =>
    unique ? `${table}: ${columns.join(', ')}` : [],
  ),
];

/**
 * What would run when a row is written, or refuse the row: triggers, indexes that calculate
 * something, and unique ones on other columns than ours.
 */
function codeOn(db: Database.Database, table: string): Code[] {
  const code = db.prepare<string[], Code>(
    `select type, name from sqlite_master where type = 'trigger' and tbl_name = ? collate nocase
     union all
     select 'index', name from pragma_index_list(?) as list
     where partial or exists (select 1 from pragma_index_xinfo(list.name) where cid = -2)
       or origin = 'c' and "unique" and (
         select ? || group_concat(name, ', ') from pragma_index_info(list.name)
       ) not in (select value from json_each(?))`,
  );
  return code.all(table, table, `${table}: `, JSON.stringify(UNIQUE));
}

const allCode = (db: Database.Database): Code[] => TABLES.flatMap((table) => codeOn(db, table));

export function dropCode(db: Database.Database): void {
  if (db.readonly) return;
  const code = allCode(db);
  db.transaction(() => {
    for (const { type, name } of code) {
      console.warn(`[db] 删除会自动运行的内容：${type} ${name}`);
      db.exec(`drop ${type} main."${name.replaceAll('"', '""')}"`);
    }
  })();
}
