import { closeSync, existsSync, openSync, rmSync } from 'node:fs';
import { dirname } from 'node:path';
import type Database from 'better-sqlite3';
import { isAsLeft } from './asLeft';
import { reportEverything, watchChanges } from './changes';
import { asNobody, releaseIfMoved, replaceDb } from './connection';
import { ensureCaseCategories } from './dao/caseCategories';
import { deleteNotesOfGoneCases } from './dao/notes';
import { backfillNoteSyncIdentity } from './dao/olderNotes';
import { openArchive } from './openArchive';
import { LARGEST_ID, openUnknown } from './openUnknown';
import { SCHEMA_INDEXES, SCHEMA_TABLES } from './schema';
import { parseSchemaColumns, planColumnAdds } from './schemaColumns';

/** The main process serves every window, so it does not wait long for a file that is locked. */
const OPENING_PATIENCE_MS = 1000;
const PATIENCE_MS = 200;
const DEFAULT_GROUPS = ['家人', '朋友', '客户', '案例', '名人'];

let tidy = () => {};

/** Runs `work` in the open archive, and in each one that is opened later. */
export function inEveryArchive(work: () => void): void {
  tidy = work;
  work();
}

/** Opens and prepares a file, then makes it the current database; on failure nothing changes. */
export function initDbAt(dbPath: string): string {
  releaseIfMoved();
  const db = openPreparedDb(dbPath);
  watchChanges(db);
  const reopen = () => initDbAt(dbPath);
  replaceDb(db, dbPath, { reopen, open: openPreparedDb, onChanged: reportEverything });
  try {
    asNobody(ensureCaseCategories);
  } catch (err) {
    console.error('[db] 默认案例分类自愈失败（不阻断启动）：', err);
  }
  asNobody(tidy);
  return dbPath;
}

function openPreparedDb(dbPath: string): Database.Database {
  const folder = dirname(dbPath);
  // Usually the drive isn't connected. SQLite's own error wouldn't name the folder.
  if (!existsSync(folder)) throw new Error(`数据库所在的文件夹不存在：${folder}`);
  const isNew = !existsSync(dbPath);
  if (isNew) createPrivate(dbPath);
  const isKnown = isAsLeft(dbPath);
  let db: Database.Database | undefined;
  try {
    db = (isKnown ? openArchive : openUnknown)(dbPath, { timeout: OPENING_PATIENCE_MS });
    if (!isKnown) {
      try {
        storeAsText(db);
      } catch (err) {
        console.warn('[db] 类型不符的内容未能改为文本（不阻断启动）：', err);
      }
    }
    prepare(db);
    db.pragma(`busy_timeout = ${PATIENCE_MS}`);
    return db;
  } catch (err) {
    try {
      db?.close();
      // The disk may be full, for example. The next start would report the empty file as lost data.
      if (isNew) rmSync(dbPath, { force: true });
    } catch (closeErr) {
      console.error('[db] 回滚时关闭未就绪的新库失败（已忽略）：', closeErr);
    }
    throw err;
  }
}

/**
 * Creates the file so that other accounts on the computer can't read it. SQLite gives the files
 * beside it the same mode.
 */
function createPrivate(dbPath: string): void {
  try {
    closeSync(openSync(dbPath, 'a', 0o600));
  } catch {
    // SQLite will fail on this path too, and give the reason.
  }
}

/**
 * Duplicate rows can be repaired only when all columns exist, and unique indexes need them
 * repaired.
 */
function prepare(db: Database.Database): void {
  db.pragma('journal_mode = WAL');
  // A saved note has to outlive a power cut, not only the end of the process.
  db.pragma('synchronous = FULL');
  // Overwrites deleted data, so that nobody can recover them from a file that was passed on.
  db.pragma('secure_delete = on');
  db.exec(SCHEMA_TABLES);
  addGroupOrder(db);
  const isOlder = !columnsOf(db, 'mingpan_note')?.includes('syncedTime');
  addMissingColumns(db);
  backfillNoteSyncIdentity(db);
  // In a newer file the case was not deleted but got lost, as in a copy made during a save.
  if (isOlder) deleteNotesOfGoneCases(db);
  repairForeignRows(db);
  repairDoubledPersons(db);
  repairDoubledStars(db);
  createIndexes(db, true);
  try {
    createIndexes(db, false);
  } catch (err) {
    // These only save time, and an older file may be read-only, in use or on a full disk.
    console.warn('[db] 索引未能建立（不阻断启动）：', err);
  }
  seedGroups(db);
}

/** Pages expect texts and would fail with bytes or a number in the place of one. */
function storeAsText(db: Database.Database): void {
  for (const [table, declared] of parseSchemaColumns(SCHEMA_TABLES)) {
    const present = columnsOf(db, table) ?? [];
    const texts = declared.filter(
      ({ name, definition }) => present.includes(name) && / (text|varchar)/i.test(definition),
    );
    const wrong = texts.map(({ name }) => `typeof(${name}) not in ('text', 'null')`);
    if (wrong.length === 0) continue;
    if (!db.prepare(`select 1 from ${table} where ${wrong.join(' or ')} limit 1`).get()) continue;
    for (const [at, { name }] of texts.entries())
      db.exec(`update or ignore ${table} set ${name} = cast(${name} as text) where ${wrong[at]}`);
  }
}

function columnsOf(db: Database.Database, table: string): string[] | undefined {
  const columns = db.prepare<[string], string>('select name from pragma_table_info(?)').pluck();
  const names = columns.all(table);
  return names.length > 0 ? names : undefined;
}

/**
 * Groups of the older program, which has no `sortOrder`, keep the order in which they were created.
 */
function addGroupOrder(db: Database.Database): void {
  if (columnsOf(db, 'person_group')?.includes('sortOrder')) return;
  db.transaction(() => {
    db.exec('alter table person_group add column sortOrder integer default 0');
    db.exec('update person_group set sortOrder = id');
  })();
}

function addMissingColumns(db: Database.Database): void {
  try {
    const { adds, skipped } = planColumnAdds(SCHEMA_TABLES, (table) => columnsOf(db, table));
    for (const statement of adds) {
      db.exec(statement);
      console.info('[db] 已按 SCHEMA_TABLES 补列:', statement);
    }
    for (const { table, column, reason } of skipped) {
      console.warn(`[db] 跳过补列 ${table}.${column}：${reason}`);
    }
  } catch (err) {
    console.error('[db] 声明式补列失败（不阻断启动）：', err);
  }
}

function isUniqueAlready(db: Database.Database, table: string, index: string): boolean {
  const unique = db.prepare('select 1 from pragma_index_list(?) where name = ? and "unique" = 1');
  return unique.get(table, index) !== undefined;
}

/**
 * Repairs rows that other programs have left: persons without a uid, who can't be edited or
 * deleted; persons of a deleted group, who are shown in no group; and groups without a name, whose
 * persons get lost in a sync.
 */
function repairForeignRows(db: Database.Database): void {
  const repair = (table: string, wrong: string, right: string) => {
    // Updates only if necessary, because an update fails while another program is writing to the
    // file.
    if (db.prepare(`select 1 from ${table} where ${wrong} limit 1`).get())
      db.exec(`update ${table} set ${right} where ${wrong}`);
  };
  repair('person_info', "coalesce(uid, '') = ''", "uid = 'u_dup_' || id");
  repair('person_info', 'groupId not in (select id from person_group)', 'groupId = null');
  repair('person_group', "trim(coalesce(groupName, '')) = ''", "groupName = '未命名分组'");
  // A copy made during a save may have messages whose chat it lacks. A new chat would show them.
  const ofChats = "select max(chatId) from study_chat_msg where typeof(chatId) = 'integer'";
  if (columnsOf(db, 'study_chat_msg')?.includes('chatId') && columnsOf(db, 'sqlite_sequence'))
    repair('sqlite_sequence', `name = 'study_chat' and seq < (${ofChats})`, `seq = (${ofChats})`);
  // New rows get the next number, or the next after the largest in their table.
  if (columnsOf(db, 'sqlite_sequence')) repair('sqlite_sequence', `seq > ${LARGEST_ID}`, 'seq = 0');
}

/** Of several persons with the same uid, the newest keeps it and the others get new ones. */
function repairDoubledPersons(db: Database.Database): void {
  if (isUniqueAlready(db, 'person_info', 'idx_person_uid')) return;
  db.exec(`
    update person_info set uid = 'u_dup_' || id
    where id not in (select max(id) from person_info group by uid)`);
}

function repairDoubledStars(db: Database.Database): void {
  if (isUniqueAlready(db, 'star_miaowang_table', 'idx_miaowang_star')) return;
  db.exec(`
    delete from star_miaowang_table
    where id not in (select max(id) from star_miaowang_table group by starCode)`);
}

function createIndexes(db: Database.Database, areUnique: boolean): void {
  for (const { name, table, columns, unique = false } of SCHEMA_INDEXES) {
    if (unique !== areUnique) continue;
    const present = columnsOf(db, table) ?? [];
    const missing = columns.filter((column) => !present.includes(column));
    if (missing.length > 0) {
      console.warn(`[db] 跳过索引 ${name}：缺少列 ${table}.${missing.join('、')}`);
      continue;
    }
    const kind = unique ? 'unique index' : 'index';
    db.exec(`create ${kind} if not exists ${name} on ${table}(${columns.join(', ')})`);
  }
}

function seedGroups(db: Database.Database): void {
  if (db.prepare('select 1 from person_group limit 1').get()) return;
  const now = new Date().toISOString();
  const insert = db.prepare(
    'insert into person_group (groupName, createTime, updateTime) values (?, ?, ?)',
  );
  db.transaction(() => {
    for (const name of DEFAULT_GROUPS) insert.run(name, now, now);
  })();
}
