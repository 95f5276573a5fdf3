import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';
import { closeDb, getCurrentDbPath, hasLog } from './connection';

const stateFile = () => join(storeHost().app.paths.userData, 'vdl-db-state.json');

/** Raise it when archives are checked for more than before, so that each is checked once again. */
const CHECKS = '3';
/** Stands after the state of an archive that is damaged but opened all the same. */
const DAMAGED = 'damaged';

/** Any write changes the last time, and unlike the time of the content nobody can set it. */
function stateOf(path: string): string[] {
  const { ino, size, ctimeNs } = statSync(path, { bigint: true });
  return [CHECKS, ino, size, ctimeNs].map(String);
}

function lastState(): string[] {
  try {
    return JSON.parse(readFileSync(stateFile(), 'utf8')) as string[];
  } catch {
    return [];
  }
}

/**
 * Whether the last run has left the archive like this. If not, it may come from somebody else and
 * has to be checked, which takes too long for every start.
 */
export function isAsLeft(path: string): boolean {
  try {
    return !hasLog(path) && lastState().join() === stateOf(path).join();
  } catch {
    return false;
  }
}

/**
 * Whether the user has worked in the archive although it may be damaged: the last run, perhaps of an
 * earlier build, has left it like this, or it was noted as damaged. Then it is not refused for that.
 */
export function mayBeDamaged(path: string): boolean {
  try {
    // The first builds wrote no number of checks.
    const isLeft = lastState().slice(-3).join() === stateOf(path).slice(1).join();
    return isLeft || isNotedAsDamaged(path);
  } catch {
    return false;
  }
}

/** Only the file counts: after a crash nobody has noted its state. */
function isNotedAsDamaged(path: string): boolean {
  const last = lastState();
  return last[4] === DAMAGED && last[1] === stateOf(path)[1];
}

/**
 * Notes how the archive is now, and whether it is opened although it is damaged. Some damage shows
 * only after more work, and must not cost the user that work.
 */
export function noteState(path: string, isDamaged?: boolean): void {
  try {
    const state = stateOf(path);
    if (isDamaged ?? isNotedAsDamaged(path)) state.push(DAMAGED);
    writeWhole(stateFile(), JSON.stringify(state));
  } catch (err) {
    console.warn('[db] 数据库的状态没有记下，下次启动会检查它：', err);
  }
}

/** Closes the archive for the end of this run. */
export function leaveArchive(): void {
  const path = getCurrentDbPath();
  closeDb();
  noteState(path);
}
