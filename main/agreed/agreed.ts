import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { isRecord } from '@vondrel/bridge';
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
  /** The account with which each archive was last synced, by the archive's id. */
  archives: Record<string, string>;
  /**
   * Archives of other accounts, by their id, of which this account got a copy. The user is asked
   * about each further copy.
   */
  copies: { archive: string; account: string }[];
  /** When the notes of each archive were last synced on this computer, by the archive's id. */
  noteSyncs: Record<string, number>;
}

const file = () => join(storeHost().app.paths.userData, 'agreed.json');

export const hasAgreed = (): boolean => existsSync(file());

/**
 * What can't be read in the file counts as not agreed, and the user is asked again. The user may
 * have edited it.
 */
export function readAgreed(): Agreed {
  const { providers, keys, accounts, archives, copies, noteSyncs } = stored();
  return {
    providers: rowsOf(providers) as Agreed['providers'],
    keys: rowsOf(keys) as Agreed['keys'],
    accounts: (isRecord(accounts) ? accounts : {}) as Agreed['accounts'],
    archives: (isRecord(archives) ? archives : {}) as Agreed['archives'],
    copies: rowsOf(copies) as Agreed['copies'],
    noteSyncs: (isRecord(noteSyncs) ? noteSyncs : {}) as Agreed['noteSyncs'],
  };
}

function stored(): Partial<Record<keyof Agreed, unknown>> {
  try {
    return Object(JSON.parse(readFileSync(file(), 'utf8'))) as object;
  } catch {
    return {};
  }
}

const rowsOf = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : []);

export const changeAgreed = (change: Partial<Agreed>): void =>
  writeWhole(file(), JSON.stringify({ ...readAgreed(), ...change }, null, 2));
