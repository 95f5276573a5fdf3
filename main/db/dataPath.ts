import { existsSync, mkdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { getCurrentDbPath } from './connection';
import { storeHost } from '../lib/host';
import {
  defaultDbPath,
  lastDefaultDb,
  ownDbPath,
  rememberDefaultDb,
  usualDbPath,
} from './defaultPath';
import { initDbAt } from './opening';
import { writeWhole } from '../lib/writeWhole';

/** Lies outside the database, since it says where the database is. */
const DATA_PATH_CONFIG = 'vdl-db.json';

/** What the user is told once the database is open. */
export interface DbInitNotice {
  title: string;
  message: string;
  detail: string;
}

let dbInitNotice: DbInitNotice | undefined;

function configFile(): string {
  return join(storeHost().app.paths.userData, DATA_PATH_CONFIG);
}

function textOf(file: string): string | undefined {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return undefined;
  }
}

interface DbPathConfig {
  path?: string;
  /** The file is there but names no database. */
  broken: boolean;
}

function readDbPathConfig(): DbPathConfig {
  const text = textOf(configFile());
  if (text === undefined) return { broken: false };
  try {
    // The user may have edited the file, and some editors put an invisible mark at its start.
    const { path } = JSON.parse(text.trim()) as { path?: unknown };
    if (typeof path === 'string' && path.trim()) return { path: path.trim(), broken: false };
  } catch {
    // Text that isn't JSON counts as broken, too.
  }
  return { broken: true };
}

export interface MissingDb {
  path: string;
  /** It is our own file in the user's data folder. */
  isOwn: boolean;
}

/**
 * The database that this start would open, if the user has to be asked first because it is missing.
 * In place of a chosen file a new one is created, unless its folder is missing, too: then usually
 * the drive isn't connected.
 */
export function findMissingDb(): MissingDb | undefined {
  const { path, broken } = readDbPathConfig();
  if (path) return existsSync(dirname(path)) ? undefined : { path, isOwn: false };
  const last = broken ? undefined : lastDefaultDb();
  return last && !existsSync(last) ? { path: last, isOwn: last === ownDbPath() } : undefined;
}

/**
 * Opens the database at start-up. `getDbInitNotice` then returns what the user has to be told. With
 * `isAtDefault` it opens the default file, and the next start tries the missing one again.
 */
export function initDb(isAtDefault = false): string {
  const { path, broken }: DbPathConfig = isAtDefault ? { broken: false } : readDbPathConfig();
  const dbPath = path ?? (isAtDefault ? defaultDbPath() : usualDbPath());
  dbInitNotice = undefined;
  if (broken) dbInitNotice = brokenConfiguredDbNotice();
  else if (path && !existsSync(path)) dbInitNotice = missingConfiguredDbNotice(path);
  else if (statSync(dbPath, { throwIfNoEntry: false })?.size === 0)
    dbInitNotice = emptyDbNotice(dbPath);
  if (dbInitNotice) {
    const [firstLine] = dbInitNotice.detail.split('\n', 1);
    console.warn(`[db] 数据路径异常${broken ? '（已回落默认位置）' : ''}：`, firstLine);
  }
  try {
    initDbAt(dbPath);
  } catch (err) {
    // Errors of the file system name the file in `path`; SQLite's errors don't.
    throw Object.assign(err as Error, { path: dbPath });
  }
  if (!path && !broken && !isAtDefault) rememberDefaultDb(dbPath);
  return dbPath;
}

export function getDbInitNotice(): DbInitNotice | undefined {
  return dbInitNotice;
}

/** On Windows a file can't be replaced while the application has it open. */
const REPLACED_AFTER_QUIT = process.platform === 'win32' ? '先退出应用，再' : '';

const MISSING = { title: '数据库文件缺失', message: '配置的数据库文件不存在，已新建空库' };

function missingConfiguredDbNotice(path: string): DbInitNotice {
  const detail = [
    '配置的数据库文件不存在：',
    path,
    '',
    '应用已在该位置新建了一个空数据库，因此看不到原有数据。',
    `若该文件是被移动 / 改名，请${REPLACED_AFTER_QUIT}放回上述路径后重启；或在「设置 → 通用 → 命盘存储库」里改回原位置（改回后原数据即可恢复显示）。`,
  ];
  return { ...MISSING, detail: detail.join('\n') };
}

function brokenConfiguredDbNotice(): DbInitNotice {
  const detail = [
    `存储位置配置文件（${DATA_PATH_CONFIG}）已损坏，读不出其中记录的数据库路径。`,
    '',
    '应用已改用默认位置打开数据库，因此可能看不到原有数据。',
    '若你之前把数据存在别处，请在「设置 → 通用 → 命盘存储库」里重新指定原路径（数据即可恢复显示）。',
  ];
  return { ...MISSING, detail: detail.join('\n') };
}

/** A database that was in use is never empty: the disk has failed, or a copy was cut short. */
function emptyDbNotice(path: string): DbInitNotice {
  const detail = [
    '数据库文件里没有任何内容（0 字节），可能是复制中断或磁盘故障：',
    path,
    '',
    '应用已在其中新建了一个空数据库，因此看不到原有数据。',
    `若有备份，请${REPLACED_AFTER_QUIT}用备份替换该文件，然后重启。`,
  ];
  return {
    title: '数据库文件为空',
    message: '数据库文件是空的，已新建空库',
    detail: detail.join('\n'),
  };
}

export function isDbPathConfigured(): boolean {
  return existsSync(configFile());
}

/** Opens another file and remembers its path. If this fails, the current file stays in use. */
export function setDataPath(dbPath: string): string {
  mkdirSync(dirname(dbPath), { recursive: true });
  const former = getCurrentDbPath();
  const path = initDbAt(dbPath);
  try {
    writeWhole(configFile(), JSON.stringify({ path }, null, 2));
  } catch (err) {
    if (former && former !== path) returnTo(former);
    throw err;
  }
  dbInitNotice = undefined;
  return path;
}

function returnTo(former: string): void {
  try {
    initDbAt(former);
  } catch (err) {
    console.error('[db] 配置写入失败后回滚数据库失败（已忽略，仍用新库）：', err);
  }
}

/** Forgets the chosen file and opens the default one. */
export function resetDataPath(): string {
  const file = configFile();
  const remembered = textOf(file);
  // Throws if the file can't be deleted, because the next start would read it again.
  rmSync(file, { force: true });
  try {
    const path = initDbAt(defaultDbPath());
    rememberDefaultDb(path);
    return path;
  } catch (err) {
    if (remembered !== undefined) putBack(file, remembered);
    throw err;
  }
}

function putBack(file: string, text: string): void {
  try {
    writeWhole(file, text);
  } catch (err) {
    console.error(`[db] 切库失败后恢复 ${DATA_PATH_CONFIG} 失败（已忽略）：`, err);
  }
}
