import { settleEmptied } from '../db/dao/noteSync';
import type { HandlersOf } from '../registry/bind';
import { syncArchiveWith } from './archiveAccount';
import { isNoteSyncConsented, setNoteSyncConsent } from './consent';

/** The part of `auth` that copies the archive to and from the user's account. */
export const syncHandlers = {
  // Loaded only when needed: the calendar is large and would slow down the start.
  comparePersons: async () => (await import('./persons')).comparePersons(),
  syncArchiveWith,
  syncPush: async (settled) => (await import('./persons')).syncPush(settled),
  syncPull: async (settled) => (await import('./persons')).syncPull(settled),
  noteSyncConsent: isNoteSyncConsented,
  setNoteSyncConsent,
  noteSyncPreflight: async () => (await import('./notes')).preflightNoteSync(),
  noteSyncRun: async () => (await import('./notes')).runNoteSync(),
  settleEmptied,
} satisfies Partial<HandlersOf<'auth'>>;
