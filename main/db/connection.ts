import { statSync, unwatchFile, watchFile } from 'node:fs';
import type { Sender } from '@vondrel/shell';
import type { Database, Statement } from 'better-sqlite3';
import { isSameFile, isSameState, isWhole, markOf } from './fileMark';
import type { FileMark } from './fileMark';
import { belongsTo, doneFor, loadOthersAnew, refuseOthers } from './pages';

/**
 * Stands for one file for as long as it is in use, even if other programs write into it. A backup
 * that is put in its place is another archive, in which the same number may be another row.
 */
export interface Archive {
  readonly path: string;
}

export interface Opener {
  /** Makes the file that is now at the path the current one. */
  reopen(): unknown;
  /** Only opens and prepares a file. */
  open(path: string): Database;
  /** Rows of the current file may have changed without our doing. */
  onChanged(): void;
}

interface Current {
  archive: Archive;
  opener: Opener;
  open: OpenFile | undefined;
}

interface OpenFile {
  db: Database;
  mark: FileMark;
  countChanges: Statement<[], number>;
  /**
   * How many changes had been made when the write-ahead log was last written into the file. Later
   * ones are only in that log.
   */
  settled: number;
  /** Changes with every commit of another program, but not if a file is copied over this one. */
  versionOfOthers: Statement<[], number>;
  /** Read at the same moment as `mark`. */
  version: number;
}

/**
 * The log can't be emptied while another program reads the file; then we try again after this time.
 */
const RETRY_MS = 5000;
/** How often we look whether another program has written into the log or replaced the file. */
const LOOK_MS = 2000;

/** The one database of the process. */
let current: Current | undefined;
/** The one before it, as it was left. */
let former: { archive: Archive; mark: FileMark | undefined } | undefined;
/** The log is emptied soon, or later if another program is reading the file. */
let soon: NodeJS.Immediate | undefined;
let later: NodeJS.Timeout | undefined;

/** Another file than the current one, while `inArchive` works in it. */
let lent: { archive: Archive; db: Database } | undefined;

/**
 * Throws if the current request comes from a page that belongs to another archive: its numbers of
 * rows would mean other rows here.
 */
export const getDb = (): Database => inUse().db;

/** Throws where `getDb` does. */
export const archiveInUse = (): Archive => inUse().archive;

/** For a request of this page. It is refused once another archive is open, also after a wait. */
export function asPage<T>(page: Sender, work: () => T): T {
  if (current) belongsTo(page, current.archive);
  return doneFor(page, work);
}

/**
 * For work that the application does on its own account, even if the request of a page has started
 * it: it goes on whichever archive is open.
 */
export const asNobody = <T>(work: () => T): T => doneFor(undefined, work);

/**
 * Runs `work`, which must be synchronous, with `getDb` giving the file of this archive. If another
 * one is in use by now, the file is opened only for this. By then it may have been replaced by a
 * backup, so compare rows that you know by their numbers. Throws if the file is missing.
 */
export function inArchive<T>(archive: Archive, work: () => T): T {
  return asNobody(() => {
    if (!current) throw new Error('数据库未初始化');
    const { path } = archive;
    if (path === current.archive.path) return work();
    const found = markOf(path);
    if (!found) throw missing(path);
    // Another path can lead to the same file.
    if (current.open && isSameFile(current.open.mark, found)) return work();
    refusePart(path);
    const db = current.opener.open(path);
    const outer = lent;
    lent = { archive, db };
    try {
      return work();
    } finally {
      lent = outer;
      release(db);
    }
  });
}

function inUse(): { archive: Archive; db: Database } {
  if (lent) return lent;
  if (!current) throw new Error('数据库未初始化');
  const { archive, open } = current;
  // A transaction stays with the file in which it began.
  if (open?.db.inTransaction) return { archive, db: open.db };
  const found = markOf(archive.path);
  // The open file may have been moved away; what is written to it then would silently be lost.
  if (!found) throw missing(archive.path);
  if (!open || isReplaced(open, found)) asNobody(takeReplacement);
  emptyLogSoon();
  refuseOthers(current.archive);
  return { archive: current.archive, db: current.open!.db };
}

const missing = (path: string) => new Error(`数据库文件已不在原处，放回后即可继续：${path}`);

export function isDbReady(): boolean {
  return current !== undefined;
}

/** The path of the open database; empty if none is open. */
export function getCurrentDbPath(): string {
  return current?.archive.path ?? '';
}

/** Makes a prepared database the current one and closes the previous one. */
export function replaceDb(db: Database, path: string, opener: Opener): void {
  const found = markOf(path);
  if (!found) {
    db.close();
    throw missing(path);
  }
  const last = current;
  const archive = archiveAt(path, found);
  if (last) unwatchFile(last.archive.path, look);
  if (last?.open) {
    release(last.open.db);
    former = { archive: last.archive, mark: markOf(last.archive.path) };
  }
  const countChanges = db.prepare<[], number>('select total_changes()').pluck();
  const versionOfOthers = db.prepare<[], number>('pragma data_version').pluck();
  const version = versionOfOthers.get()!;
  const open = { db, mark: found, countChanges, settled: -1, versionOfOthers, version };
  current = { archive, opener, open };
  watchFile(logOf(path), { persistent: false, interval: LOOK_MS }, emptyLogSoon);
  watchFile(path, { persistent: false, interval: LOOK_MS }, look);
  emptyLogSoon();
  if (last?.archive === archive) opener.onChanged();
  // After the request: if it can't finish the switch, it opens the former archive again.
  else if (last) setImmediate(() => current && loadOthersAnew(current.archive));
}

/** After a switch that failed, the archive from before is opened again. */
function archiveAt(path: string, mark: FileMark): Archive {
  if (current?.open && current.archive.path === path) return current.archive;
  const isFormer = former?.archive.path === path && former.mark && isSameState(former.mark, mark);
  return isFormer ? former!.archive : { path };
}

export function closeDb(): void {
  const open = current?.open;
  if (current) unwatchFile(current.archive.path, look);
  current = former = undefined;
  clearImmediate(soon);
  clearTimeout(later);
  soon = later = undefined;
  if (open) release(open.db);
}

/**
 * Closes the open file if it is no longer at its path. Must run before another file is opened
 * there: SQLite finds the log by the path, so both files would use the same one.
 */
export function releaseIfMoved(): void {
  if (!current?.open) return;
  const found = markOf(current.archive.path);
  if (found && !isReplaced(current.open, found)) return;
  release(current.open.db);
  current.open = undefined;
}

/**
 * Takes a backup that was put in place while nobody uses the application. Otherwise the next click
 * would be refused.
 */
function look(): void {
  try {
    asNobody(inUse);
  } catch {
    // The file is missing or still being copied.
  }
}

/** True if another file is at the path, or if one was copied over the open file. */
function isReplaced(open: OpenFile, found: FileMark): boolean {
  if (!isSameFile(open.mark, found)) return true;
  return !isSameState(open.mark, found) && !isWritten(open);
}

/** True if we or others have written since the log was last emptied. Until then the file changes. */
const isWritten = (open: OpenFile): boolean =>
  open.countChanges.get() !== open.settled || isWrittenByOthers(open);

function isWrittenByOthers({ versionOfOthers, version }: OpenFile): boolean {
  try {
    return versionOfOthers.get() !== version;
  } catch {
    // What was copied over the file is no database.
    return false;
  }
}

function takeReplacement(): void {
  const { archive, opener, open } = current!;
  if (open) {
    console.warn('[db] 数据库文件已被替换，重新打开：', archive.path);
    release(open.db);
    current!.open = undefined;
  }
  refusePart(archive.path);
  opener.reopen();
}

function refusePart(path: string): void {
  if (!isWhole(path))
    throw new Error('数据库文件不完整，可能还在复制，请稍后再试；若一直如此，请换上完好的备份');
}

/**
 * Writes the log into the file before closing it, even if the file was moved. SQLite itself would
 * leave the log behind and apply it to the next file of that name.
 */
function release(db: Database): void {
  unwatchFile(logOf(db.name), emptyLogSoon);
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
 * Writes the log into the file as soon as the current requests are done. So a copy of the file is
 * complete, and a file that is put in its place finds no log of ours. Other programs leave their
 * changes in the same log while we have the file open.
 */
function emptyLogSoon(): void {
  if (!later) soon ??= setImmediate(settle);
}

function settle(): void {
  soon = later = undefined;
  if (!current?.open) return;
  const { archive, opener, open } = current;
  const hasWrites = isWritten(open);
  if (!hasWrites && !hasLog(archive.path)) return;
  const changes = open.countChanges.get()!;
  const isOthers = isWrittenByOthers(open);
  const before = markOf(archive.path);
  // If a file was copied over this one, the next request has to notice it.
  const isKnown = hasWrites || (before !== undefined && isSameState(before, open.mark));
  let emptied = false;
  try {
    emptied = emptyLog(open.db);
  } catch (err) {
    console.error('[db] 写入日志未能并入数据库文件：', err);
  }
  if (!emptied) {
    later = setTimeout(settle, RETRY_MS).unref();
    return;
  }
  open.settled = changes;
  const found = markOf(archive.path);
  if (!isKnown || !found || !isSameFile(found, open.mark)) return;
  open.mark = found;
  if (!isOthers) return;
  open.version = open.versionOfOthers.get()!;
  opener.onChanged();
}

const logOf = (path: string): string => `${path}-wal`;
/** The log may also be there but empty: SQLite leaves it behind after reading only. */
export const hasLog = (path: string): boolean =>
  (statSync(logOf(path), { throwIfNoEntry: false })?.size ?? 0) > 0;
