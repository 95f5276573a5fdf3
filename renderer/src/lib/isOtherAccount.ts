import type { LocalUser } from '@vondrel/bridge';

/** The page may not know the id of an account yet. Then the end of its phone number tells. */
export const isOtherAccount = (one: LocalUser, other: LocalUser): boolean =>
  one.uid && other.uid ? one.uid !== other.uid : one.phone.slice(-4) !== other.phone.slice(-4);
