import { deleteSetting, getSetting } from '../db/dao/settings';
import { readLocal } from '../online/localUser';
import { changeAgreed, hasAgreed, readAgreed } from './agreed';

const NOTE_SYNC = 'note.sync.consent';
/** Pages treat these as settings, but they belong to the account and not to the archive. */
const CONSENTS = [NOTE_SYNC, 'ai.noteRef.consent'];

/** Stands for the user while nobody is signed in: questions to one's own provider need no account. */
const NO_ACCOUNT = '';

const account = (): string => readLocal()?.uid ?? NO_ACCOUNT;

export const isConsent = (key: string): boolean => CONSENTS.includes(key);

/**
 * An account that has not decided follows what the user has decided without one. This doesn't hold
 * for the sync, which would bring the notes into the account of anybody who signs in.
 */
export function consents(): Record<string, string> {
  const { accounts } = readAgreed();
  const given: Record<string, string> = {
    ...accounts[NO_ACCOUNT],
    [NOTE_SYNC]: '0',
    ...accounts[account()],
  };
  return Object.fromEntries(CONSENTS.map((key) => [key, given[key] ?? '0']));
}

export function setConsent(key: string, value: string): void {
  const { accounts } = readAgreed();
  const id = account();
  changeAgreed({ accounts: { ...accounts, [id]: { ...accounts[id], [key]: value } } });
}

/**
 * Builds before 1.0.0 stored the consents in the archive. While nobody is signed in, it isn't known
 * whose account the notes may go to.
 */
export function takeOverConsents(): void {
  for (const key of CONSENTS) {
    const value = getSetting(key);
    if (value && (key !== NOTE_SYNC || account())) setConsent(key, value);
  }
}

/**
 * If an update is damaged, a build before 1.0.0 may start again. In the archive it must not find a
 * consent that was withdrawn meanwhile. Until `takeOverConsents` has run, they are still needed.
 */
export function dropStoredConsents(): void {
  if (!hasAgreed()) return;
  try {
    for (const key of CONSENTS) if (getSetting(key) !== undefined) deleteSetting(key);
  } catch (error) {
    console.error('[main] 档案库里旧版留下的授权未能清除：', error);
  }
}

/** Notes are private and leave this computer only with the user's consent. */
export const isNoteSyncConsented = (): boolean => consents()[NOTE_SYNC] === '1';

export const setNoteSyncConsent = (granted: boolean): void =>
  setConsent(NOTE_SYNC, granted ? '1' : '0');
