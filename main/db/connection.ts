import type { Database, Statement } from 'better-sqlite3';
import { isSameFile, isSameState, isWhole, markOf } from './fileMark';
import type { FileMark } from './fileMark';

interface Current {
  path: string;
  /** Puts the file that is now at the path into use. */
  reopen: () => unknown;
  open: OpenFile | undefined;
}

interface OpenFile {
  db: Database;
  mark: FileMark;
  countChanges: Statement<[], number>;
  /** The number of changes that the file itself holds; later ones are only in its log. */
  settled: number;
}

/** While another program reads the file, its log cannot be emptied. */
const BUSY_REST_MS = 5000;

/** The one database of the process. */
let current: Current | undefined;
let rest: NodeJS.Immediate | undefined;
let laterRest: NodeJS.Timeout | undefined;

export function getDb(): Database {
  if (!current) throw new Error('数据库未初始化');
  // Nothing is exchanged between the steps of one change.
  if (current.open?.db.inTransaction) return current.open.db;
  const { path, open } = current;
  const found = markOf(path);
  // An open file can be moved away, and what is written then is lost in silence.
  if (!found) throw missing(path);
  if (!open || isReplaced(open, found)) takeReplacement(current);
  restSoon();
  return current.open!.db;
}

const missing = (path: string) => new Error(`数据库文件已不在原处，放回后即可继续：${path}`);

export function isDbReady(): boolean {
  return current !== undefined;
}

/** The path of the open database, or the empty text. */
export function getCurrentDbPath(): string {
  return current?.path ?? '';
}

/** Puts a prepared database into use and closes the former one. */
export function replaceDb(db: Database, path: string, reopen: () => unknown): void {
  const former = current?.open;
  const mark = markOf(path);
  if (!mark) {
    db.close();
    throw missing(path);
  }
  const countChanges = db.prepare<[], number>('select total_changes()').pluck();
  current = { path, reopen, open: { db, mark, countChanges, settled: -1 } };
  if (former) release(former);
  restSoon();
}

export function closeDb(): void {
  const open = current?.open;
  current = undefined;
  clearImmediate(rest);
  clearTimeout(laterRest);
  rest = laterRest = undefined;
  if (open) release(open);
}

/**
 * Lets go of a file that is no longer in its place. Before another one is opened: both would take
 * one log for their own, since it is found by the path.
 */
export function releaseIfMoved(): void {
  if (!current?.open) return;
  const found = markOf(current.path);
  if (found && !isReplaced(current.open, found)) return;
  release(current.open);
  current.open = undefined;
}

/** Another file stands at the path, or something else has written into this one. */
function isReplaced({ countChanges, settled, mark }: OpenFile, found: FileMark): boolean {
  if (!isSameFile(mark, found)) return true;
  // Until its log is empty the file changes by our own writing.
  return countChanges.get() === settled && !isSameState(mark, found);
}

function takeReplacement(now: Current): void {
  if (now.open) {
    console.warn('[db] 数据库文件已被替换，重新打开：', now.path);
    release(now.open);
    now.open = undefined;
  }
  if (!isWhole(now.path))
    throw new Error('数据库文件不完整，可能还在复制，请稍后再试；若一直如此，请换上完好的备份');
  now.reopen();
}

/**
 * What was saved belongs to the file that was open, wherever it is now. SQLite itself leaves the
 * log of a moved file behind, and would lay it over the next file of that name.
 */
function release({ db }: OpenFile): void {
  try {
    emptyLog(db);
  } catch (err) {
    console.error('[db] 写入日志未能并入数据库文件：', err);
  }
  try {
    db.close();
  } catch (err) {
    console.error('[db] 关闭旧库失败（已忽略，继续使用新库）：', err);
  }
}

/** False while another program is reading. */
function emptyLog(db: Database): boolean {
  const patience = db.pragma('busy_timeout', { simple: true }) as number;
  db.pragma('busy_timeout = 0');
  try {
    return db.pragma('wal_checkpoint(TRUNCATE)', { simple: true }) === 0;
  } finally {
    db.pragma(`busy_timeout = ${patience}`);
  }
}

/**
 * At once, when the requests at hand are done: whoever copies the file then gets everything that
 * was saved, and nothing is left to be laid over a file that takes its place.
 */
function restSoon(): void {
  if (!laterRest) rest ??= setImmediate(settle);
}

function settle(): void {
  rest = laterRest = undefined;
  const open = current?.open;
  if (!current || !open) return;
  const changes = open.countChanges.get()!;
  if (changes === open.settled) return;
  let emptied = false;
  try {
    emptied = emptyLog(open.db);
  } catch (err) {
    console.error('[db] 写入日志未能并入数据库文件：', err);
  }
  if (!emptied) {
    laterRest = setTimeout(settle, BUSY_REST_MS).unref();
    return;
  }
  open.settled = changes;
  const found = markOf(current.path);
  if (found && isSameFile(found, open.mark)) open.mark = found;
}
