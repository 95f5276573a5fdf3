import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { dirname, join } from 'node:path';
import Database from 'better-sqlite3';
import { getCurrentDbPath } from './connection';
import { storeHost } from '../lib/host';
import { findLegacyDbPath } from '../legacy/findLegacy';
import { initDbAt } from './opening';
import { writeWhole } from '../lib/writeWhole';

/** Lies outside the database, since it says where the database is. */
const DATA_PATH_CONFIG = 'vdl-db.json';

const KEPT = ['person_info', 'user_liuyao_info', 'user_qimen_info', 'kb_entry', 'study_chat'];

let dbInitNotice: string | undefined;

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

/** `broken`: the file is there but names no database. */
function readDbPathConfig(): { path?: string; broken: boolean } {
  const text = textOf(configFile());
  if (text === undefined) return { broken: false };
  try {
    // The user may have edited the file, and some editors put an invisible mark at its start.
    const { path } = JSON.parse(text.trim()) as { path?: unknown };
    if (typeof path === 'string' && path.trim()) return { path: path.trim(), broken: false };
  } catch {
    // As broken as one without a path.
  }
  return { broken: true };
}

function resolveDbPath(configured = readDbPathConfig().path): string {
  if (configured) return configured;
  const own = join(storeHost().app.paths.userData, 'tarnel.db');
  const older = findLegacyDbPath();
  return older && !isInUse(own) ? older : own;
}

/**
 * Whether the user has kept anything in it. A copy of it among the user's documents looks like the
 * older program's database, and must not take its place.
 */
function isInUse(file: string): boolean {
  if (!existsSync(file)) return false;
  const db = new Database(file, { readonly: true });
  try {
    const tables = db.prepare<[], string>('select name from sqlite_master').pluck().all();
    return KEPT.some(
      (table) => tables.includes(table) && db.prepare(`select 1 from ${table} limit 1`).get(),
    );
  } finally {
    db.close();
  }
}

/** Opens the database at start-up; what the user has to be told is in `getDbInitNotice`. */
export function initDb(): string {
  const { path, broken } = readDbPathConfig();
  dbInitNotice = undefined;
  if (broken) dbInitNotice = brokenConfiguredDbNotice();
  else if (path && !existsSync(path)) dbInitNotice = missingConfiguredDbNotice(path);
  if (dbInitNotice) {
    console.warn('[db] 数据路径异常（已回落默认位置）：', dbInitNotice.split('\n', 1)[0]);
  }
  const dbPath = resolveDbPath(path);
  try {
    return initDbAt(dbPath);
  } catch (err) {
    // As the file system's own errors do, it names the file.
    throw Object.assign(err as Error, { path: dbPath });
  }
}

export function getDbInitNotice(): string | undefined {
  return dbInitNotice;
}

function missingConfiguredDbNotice(path: string): string {
  // On Windows the new file can't be replaced while the application has it open.
  const first = process.platform === 'win32' ? '先退出应用，再' : '';
  return [
    '配置的数据库文件不存在：',
    path,
    '',
    '应用已在该位置新建了一个空数据库，因此看不到原有数据。',
    `若该文件是被移动 / 改名，请${first}放回上述路径后重启；或在「设置 → 通用 → 命盘存储库」里改回原位置（改回后原数据即可恢复显示）。`,
  ].join('\n');
}

function brokenConfiguredDbNotice(): string {
  return [
    `存储位置配置文件（${DATA_PATH_CONFIG}）已损坏，读不出其中记录的数据库路径。`,
    '',
    '应用已改用默认位置打开数据库，因此可能看不到原有数据。',
    '若你之前把数据存在别处，请在「设置 → 通用 → 命盘存储库」里重新指定原路径（数据即可恢复显示）。',
  ].join('\n');
}

export function isDbPathConfigured(): boolean {
  return existsSync(configFile());
}

/**
 * Switches to another file and remembers it; when either fails, or `makeSafe` on the opened file,
 * the present one stays in use.
 */
export function setDataPath(dbPath: string, makeSafe?: () => void): string {
  mkdirSync(dirname(dbPath), { recursive: true });
  const former = getCurrentDbPath();
  const path = initDbAt(dbPath);
  try {
    makeSafe?.();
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

/** Forgets the chosen place and opens the database of the default one. */
export function resetDataPath(): string {
  const file = configFile();
  const remembered = textOf(file);
  // Throws when the file cannot be deleted: it would be back at the next start.
  rmSync(file, { force: true });
  try {
    return initDbAt(resolveDbPath());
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
