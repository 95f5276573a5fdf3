import { randomUUID } from 'node:crypto';
import { changeAgreed, readAgreed } from '../agreed/agreed';
import { NOTES_SYNCED } from '../db/dao/olderNotes';
import { listPersons } from '../db/dao/persons';
import { getSetting, setSetting } from '../db/dao/settings';
import type { CloudPerson } from './cloudPersons';

/**
 * A random id in the archive, which it keeps when the user moves it or puts a backup in its place.
 * The account itself isn't stored there, because the archive may be passed on.
 */
const ARCHIVE_ID = 'sync.archive';

function knownAccount(): string | undefined {
  const id = getSetting(ARCHIVE_ID);
  return id === undefined ? undefined : readAgreed().archives[id];
}

/** Whether the account got another copy of the open archive, which the user had to allow. */
function isCopied(uid: string): boolean {
  const id = getSetting(ARCHIVE_ID);
  return readAgreed().copies.some(({ archive, account }) => archive === id && account === uid);
}

/**
 * Whether the open archive was last synced with another account than `uid`, which holds the persons
 * `cloud`. Before 1.0.0, the account was not noted, but persons keep the ids that it gave them.
 */
export function isOfOtherAccount(uid: string, cloud: readonly CloudPerson[]): boolean {
  const known = knownAccount();
  if (known !== undefined) return known !== uid;
  if (isCopied(uid)) return true;
  const numbers = new Set(listPersons().flatMap(({ fateCode }) => fateCode || []));
  return numbers.size > 0 && !cloud.some(({ fateCode }) => numbers.has(fateCode));
}

/** Notes that the open archive is synced with this account from now on. */
export function syncArchiveWith(uid: string): void {
  const known = knownAccount();
  if (known === uid) return;
  const archive = getSetting(ARCHIVE_ID);
  // The account gets the persons with their ids, so a newer copy would seem to be its own.
  if (archive !== undefined && known === undefined && !isCopied(uid))
    changeAgreed({ copies: [...readAgreed().copies, { archive, account: uid }] });
  nameArchive(randomUUID(), uid);
}

/** Call this before anything is synced. The user must have agreed to another account. */
export function assertAccount(uid: string): void {
  const known = knownAccount();
  if (known === undefined && !isCopied(uid))
    nameArchive(getSetting(ARCHIVE_ID) ?? randomUUID(), uid);
  else if (known !== uid) throw new Error('这个档案库上次同步的是另一个账号，请重新同步');
}

/**
 * Copies of a file share its id. One that goes its own way gets a new id, and the others keep theirs.
 */
function nameArchive(id: string, uid: string): void {
  changeAgreed({ archives: { ...readAgreed().archives, [id]: uid } });
  // Last, because an id without an account would be taken for an archive from another computer.
  setSetting(ARCHIVE_ID, id);
}

const lastNoteSync = (): number => Number(getSetting(NOTES_SYNCED)) || 0;

/**
 * Whether the open file is older than the last sync of its notes on this computer: a backup that was
 * put back, or a copy.
 */
export function isBehind(): boolean {
  const id = getSetting(ARCHIVE_ID);
  return id !== undefined && lastNoteSync() < (readAgreed().noteSyncs[id] ?? 0);
}

/** Whether this computer has synced notes with this account, of whichever archive. */
export function hasSyncedNotes(uid: string): boolean {
  const { archives, noteSyncs } = readAgreed();
  return Object.keys(noteSyncs).some((id) => archives[id] === uid);
}

/** From now on the open file is an archive of its own, and no longer an older state of another. */
export function separateArchive(): void {
  nameArchive(randomUUID(), knownAccount()!);
}

/** Call this before notes are sent. */
export function noteSyncTime(): void {
  // The last sync may have been on a computer whose clock is ahead.
  const time = Math.max(Date.now(), lastNoteSync() + 1);
  // First in the file: if we get no further, it must not seem to be behind.
  setSetting(NOTES_SYNCED, String(time));
  const id = getSetting(ARCHIVE_ID)!;
  changeAgreed({ noteSyncs: { ...readAgreed().noteSyncs, [id]: time } });
}
