import { getSetting, setSetting } from '../db/dao/settings';

const NOTE_SYNC_CONSENT_KEY = 'note.sync.consent';

/** Notes are private and leave this computer only with the user's consent. */
export const isNoteSyncConsented = (): boolean => getSetting(NOTE_SYNC_CONSENT_KEY) === '1';

export const setNoteSyncConsent = (granted: boolean): void =>
  setSetting(NOTE_SYNC_CONSENT_KEY, granted ? '1' : '0');
