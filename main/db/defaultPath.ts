import { existsSync, readFileSync } from 'node:fs';
import { relative, resolve } from 'node:path';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';
import type { TableName } from './columns';
import { findLegacyDbPath } from './findLegacy';
import { openArchive } from './openArchive';

/** Names the database that was opened last while the user had chosen none. */
const LAST_DEFAULT = 'vdl-db-last.json';

/**
 * Whether a row in the table means that the user has worked in the file. The rows of some tables are
 * there from the start, and those of others only together with a row in one of these.
 */
const IS_WORK: Record<TableName, boolean> = {
  person_info: true,
  user_liuyao_info: true,
  user_qimen_info: true,
  kb_entry: true,
  study_chat: true,
  // See `isInUse`.
  custom_skill: false,
  settings: false,
  person_group: false,
  person_stat: false,
  case_category: false,
  star_miaowang_table: false,
  mingpan_note: false,
  mingpan_tag: false,
  chart_snapshot: false,
  study_chat_msg: false,
  study_note: false,
  study_progress: false,
  study_wrong: false,
  kb_folder: false,
  kb_entry_folder: false,
  pan_summary: false,
};

const inUserData = (path: string) => resolve(storeHost().app.paths.userData, path);

/** Our own file, as opposed to the older program's. */
export const ownDbPath = (): string => inUserData('tarnel.db');

/** The default file that was opened last. Our own one counts only if there is something in it. */
export function usualDbPath(): string {
  const last = lastDefaultDb();
  return last && last !== ownDbPath() && existsSync(last) ? last : defaultDbPath();
}

export function defaultDbPath(): string {
  const own = ownDbPath();
  const older = findLegacyDbPath();
  return older && !isInUse(own) ? older : own;
}

/**
 * Whether the user has saved anything in our own file. If so, it stays in use even if the documents
 * folder has a file of the older program, because that may only be a copy of this one.
 */
function isInUse(own: string): boolean {
  if (!existsSync(own)) return false;
  const db = openArchive(own, { readonly: true });
  try {
    const tables = db.prepare<[], string>('select name from sqlite_master').pluck().all();
    const holds = (table: string, rows = '') =>
      tables.includes(table) &&
      db.prepare(`select 1 from ${table} ${rows} limit 1`).get() !== undefined;
    if (Object.entries(IS_WORK).some(([table, isWork]) => isWork && holds(table))) return true;
    // Builds before 1.0.0 did not count these. Users who have nothing else in our own file have
    // worked in the older program's file since then.
    return (
      lastDefaultDb() === own &&
      (holds('custom_skill') ||
        holds('settings', "where key glob 'byok.key.*' or key = 'ai.providers' and value <> '[]'"))
    );
  } finally {
    db.close();
  }
}

/**
 * The database that was opened last while the user had chosen none. Builds before 1.0.0 did not
 * remember it.
 */
export function lastDefaultDb(): string | undefined {
  try {
    const { path } = JSON.parse(readFileSync(inUserData(LAST_DEFAULT), 'utf8')) as {
      path?: unknown;
    };
    return typeof path === 'string' ? inUserData(path) : undefined;
  } catch {
    return undefined;
  }
}

export function rememberDefaultDb(path: string): void {
  if (lastDefaultDb() === path) return;
  try {
    // A relative path stays right if the user's folders are moved to another computer.
    const stored = relative(storeHost().app.paths.userData, path);
    writeWhole(inUserData(LAST_DEFAULT), JSON.stringify({ path: stored }));
  } catch (err) {
    console.error(`[db] ${LAST_DEFAULT} 写入失败（已忽略）：`, err);
  }
}
