import { AsyncLocalStorage } from 'node:async_hooks';
import type { LocalUser } from '@vondrel/bridge';

/** The account for which a page has begun the action that is being handled. */
const acting = new AsyncLocalStorage<string>();

/** `work` and all that follows from it belongs to an action of this account. */
export const forAccount = <T>(uid: string, work: () => T): T => acting.run(uid, work);

/** The service may name the user by another id when it signs them in than later. */
const ids = new Set<string>();
export const learnId = (uid: string): unknown => ids.add(uid);
/** Has to be called at each sign-in. A user who signs in again keeps the other id. */
export function forgetOthers(uid: string): void {
  if (!uid || !ids.has(uid)) ids.clear();
}

/**
 * Throws if the action was begun for another account than this one, which has signed in meanwhile.
 * An id may still be unknown; then it isn't compared.
 */
export function assertActing(user: LocalUser | undefined): void {
  const uid = acting.getStore();
  if (uid && user?.uid && user.uid !== uid && !ids.has(uid))
    throw new Error('账号已更换，没有发送');
}
