import { isNoteSyncConsented, setNoteSyncConsent } from '../agreed/consent';
import type { HandlersOf } from '../lib/handlersOf';
import { syncArchiveWith } from './archiveAccount';
import { settleEmptied, settleOutdated } from './noteRows';

/** The part of `auth` that copies the archive to and from the user's account. */
export const syncHandlers = {
  // Loaded only when needed: the calendar is large and would slow down the start.
  comparePersons: async () => (await import('./persons')).comparePersons(),
  syncArchiveWith,
  syncPush: async (...choices) => (await import('./persons')).syncPush(...choices),
  syncPull: async (settled) => (await import('./persons')).syncPull(settled),
  noteSyncConsent: isNoteSyncConsented,
  setNoteSyncConsent,
  noteSyncPreflight: async () => (await import('./notes')).preflightNoteSync(),
  noteSyncRun: async () => (await import('./notes')).runNoteSync(),
  settleOutdated,
  settleEmptied,
} satisfies Partial<HandlersOf<'auth'>>;
