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

function readNoted(): string[] {
  try {
    return JSON.parse(readFileSync(stateFile(), 'utf8')) as string[];
  } catch {
    return [];
  }
}

const lastState = (): string[] => readNoted().slice(0, 4);

/**
 * The numbers of all files that were opened although they are damaged. They stand after the last
 * state; instead of the number of that archive, it says `DAMAGED`, which earlier builds look for.
 */
function damagedFiles(): string[] {
  const noted = readNoted();
  return noted.slice(4).map((file) => (file === DAMAGED ? noted[1]! : file));
}

/**
 * Whether the last run has left the archive like this. If not, it may come from somebody else and
 * has to be checked, which takes too long for every start.
 */
export function isAsLeft(path: string): boolean {
  try {
    const isSame = lastState().join() === stateOf(path).join();
    return isSame && !hasLog(path) && !isNotedAsDamaged(path);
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
const isNotedAsDamaged = (path: string): boolean => damagedFiles().includes(stateOf(path)[1]!);

/**
 * Notes how the archive is now, and whether it is opened although it is damaged. Some damage shows
 * only after more work, and must not cost the user that work.
 */
export function noteState(path: string, isDamaged?: boolean): void {
  try {
    const state = stateOf(path);
    const others = damagedFiles().filter((file) => file !== state[1]);
    if (isDamaged ?? isNotedAsDamaged(path)) state.push(DAMAGED);
    writeWhole(stateFile(), JSON.stringify([...state, ...others]));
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
