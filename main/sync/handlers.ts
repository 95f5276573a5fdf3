import type { HandlersOf } from '../registry/bind';
import { isNoteSyncConsented, preflightNoteSync, runNoteSync, setNoteSyncConsent } from './notes';

/** The part of `auth` that copies the archive to and from the user's account. */
export const syncHandlers = {
  // The calendar is large, and the start does without it.
  syncPush: async () => (await import('./persons')).syncPush(),
  syncPull: async () => (await import('./persons')).syncPull(),
  noteSyncConsent: isNoteSyncConsented,
  setNoteSyncConsent,
  noteSyncPreflight: preflightNoteSync,
  noteSyncRun: runNoteSync,
} satisfies Partial<HandlersOf<'auth'>>;
