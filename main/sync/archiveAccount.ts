import { randomUUID } from 'node:crypto';
import { changeAgreed, readAgreed } from '../agreed/agreed';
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

/**
 * Whether the open archive was last synced with another account than `uid`, which holds the persons
 * `cloud`. Earlier versions did not note the account, but persons keep the ids that it gave them.
 */
export function isOfOtherAccount(uid: string, cloud: readonly CloudPerson[]): boolean {
  const known = knownAccount();
  if (known !== undefined) return known !== uid;
  const numbers = new Set(listPersons().flatMap(({ fateCode }) => fateCode || []));
  return numbers.size > 0 && !cloud.some(({ fateCode }) => numbers.has(fateCode));
}

/** Notes that the open archive is synced with this account from now on. */
export function syncArchiveWith(uid: string): void {
  if (knownAccount() === uid) return;
  const id = getSetting(ARCHIVE_ID) ?? randomUUID();
  setSetting(ARCHIVE_ID, id);
  changeAgreed({ archives: { ...readAgreed().archives, [id]: uid } });
}

/** Call this before anything is synced. The user must have agreed to another account. */
export function assertAccount(uid: string): void {
  if ((knownAccount() ?? uid) !== uid)
    throw new Error('这个档案库上次同步的是另一个账号，请重新同步');
  syncArchiveWith(uid);
}
