import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { storeHost } from '../lib/host';
import { writeWhole } from '../lib/writeWhole';

/**
 * What the user of this computer has agreed to. It is looked up at every use and never stored in
 * the archive, because that may come from somebody else.
 */
interface Agreed {
  /** The addresses that may get the questions and the key for a provider. */
  providers: { id: string; baseUrl: string }[];
  /** The provider for which a key was entered. The hash is that of the encrypted key. */
  keys: { id: string; hash: string }[];
  /** What each account of the online service may do, by its id. */
  accounts: Record<string, Record<string, string>>;
}

const file = () => join(storeHost().app.paths.userData, 'agreed.json');

export const hasAgreed = (): boolean => existsSync(file());

/** If the file can't be read, nothing counts as agreed, and the user is asked again. */
export function readAgreed(): Agreed {
  const nothing: Agreed = { providers: [], keys: [], accounts: {} };
  try {
    return { ...nothing, ...(JSON.parse(readFileSync(file(), 'utf8')) as Partial<Agreed>) };
  } catch {
    return nothing;
  }
}

export const changeAgreed = (change: Partial<Agreed>): void =>
  writeWhole(file(), JSON.stringify({ ...readAgreed(), ...change }, null, 2));
