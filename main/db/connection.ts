import { statSync, unwatchFile, watchFile } from 'node:fs';
import type { Database, Statement } from 'better-sqlite3';
import { isSameFile, isSameState, isWhole, markOf } from './fileMark';
import type { FileMark } from './fileMark';

interface Current {
  path: string;
  /** Opens the file that is now at the path. */
  reopen: () => unknown;
  open: OpenFile | undefined;
}

interface OpenFile {
  db: Database;
  mark: FileMark;
  countChanges: Statement<[], number>;
  /**
   * How many changes had been made when the log was last emptied. Later ones are only in the log.
   */
  settled: number;
}

/**
 * The log can't be emptied while another program reads the file; then we try again after this time.
 */
const BUSY_REST_MS = 5000;
/** How often we look whether another program has written into the log. */
const LOOK_MS = 2000;

/** The one database of the process. */
let current: Current | undefined;
let rest: NodeJS.Immediate | undefined;
let laterRest: NodeJS.Timeout | undefined;

export function getDb(): Database {
  if (!current) throw new Error('数据库未初始化');
  // A transaction stays with the file in which it began.
  if (current.open?.db.inTransaction) return current.open.db;
  const { path, open } = current;
  const found = markOf(path);
  // The open file may have been moved away; what is written to it then would silently be lost.
  if (!found) throw missing(path);
  if (!open || isReplaced(open, found)) takeReplacement(current);
  restSoon();
  return current.open!.db;
}

const missing = (path: string) => new Error(`数据库文件已不在原处，放回后即可继续：${path}`);

export function isDbReady(): boolean {
  return current !== undefined;
}

/** The path of the open database; empty if none is open. */
export function getCurrentDbPath(): string {
  return current?.path ?? '';
}

/** Makes a prepared database the current one and closes the previous one. */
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
  watchFile(logOf(path), { persistent: false, interval: LOOK_MS }, restSoon);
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
 * Closes the open file if it is no longer at its path. Must run before another file is opened
 * there: SQLite finds the log by the path, so both files would use the same one.
 */
export function releaseIfMoved(): void {
  if (!current?.open) return;
  const found = markOf(current.path);
  if (found && !isReplaced(current.open, found)) return;
  release(current.open);
  current.open = undefined;
}

/** True if another file is at the path, or if another program has written into this one. */
function isReplaced({ countChanges, settled, mark }: OpenFile, found: FileMark): boolean {
  if (!isSameFile(mark, found)) return true;
  // While the log isn't empty, our own writes can still change the file.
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
 * Writes the log into the file before closing it, even if the file was moved. SQLite itself would
 * leave the log behind and apply it to the next file of that name.
 */
function release({ db }: OpenFile): void {
  unwatchFile(logOf(db.name), restSoon);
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

/** Writes the log into the file and empties it. Returns false if another program is reading. */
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
 * Empties the log as soon as the current requests are done. A copy of the file then contains
 * everything that was saved, and no log is left for a file that is put in its place. While we have
 * the file open, another program that writes into it leaves its changes in the log, too.
 */
function restSoon(): void {
  if (!laterRest) rest ??= setImmediate(settle);
}

function settle(): void {
  rest = laterRest = undefined;
  const open = current?.open;
  if (!current || !open) return;
  const changes = open.countChanges.get()!;
  const isOurs = changes !== open.settled;
  if (!isOurs && !hasLog(current.path)) return;
  const before = markOf(current.path);
  // If another program has changed the file itself, the next request has to notice it.
  const isKnown = isOurs || (before !== undefined && isSameState(before, open.mark));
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
  if (isKnown && found && isSameFile(found, open.mark)) open.mark = found;
}

const logOf = (path: string): string => `${path}-wal`;
const hasLog = (path: string): boolean =>
  (statSync(logOf(path), { throwIfNoEntry: false })?.size ?? 0) > 0;
