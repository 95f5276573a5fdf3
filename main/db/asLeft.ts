import { existsSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';
import { closeDb, getCurrentDbPath } from './connection';

const stateFile = () => join(storeHost().app.paths.userData, 'vdl-db-state.json');

/** Raise it when archives are checked for more than before, so that each is checked once again. */
const CHECKS = 2;

/** Any write changes the last time, and unlike the time of the content nobody can set it. */
function stateOf(path: string): string {
  const { ino, size, ctimeNs } = statSync(path, { bigint: true });
  return JSON.stringify([CHECKS, ino, size, ctimeNs].map(String));
}

/**
 * Whether the last run has left the archive like this. If not, it may come from somebody else and
 * has to be checked, which takes too long for every start.
 */
export function isAsLeft(path: string): boolean {
  try {
    return !existsSync(`${path}-wal`) && readFileSync(stateFile(), 'utf8') === stateOf(path);
  } catch {
    return false;
  }
}

/** Closes the archive for the end of this run. */
export function leaveArchive(): void {
  const path = getCurrentDbPath();
  closeDb();
  try {
    writeWhole(stateFile(), stateOf(path));
  } catch (err) {
    console.warn('[db] 数据库的状态没有记下，下次启动会检查它：', err);
  }
}
