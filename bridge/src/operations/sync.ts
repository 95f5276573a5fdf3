import { request } from '../declare';
import type {
  EmptiedPerson,
  NoteSyncPreflight,
  NoteSyncResult,
  OutdatedNotes,
  PersonComparison,
  SettledDifference,
  SyncPullResult,
  SyncPushResult,
} from '../records/sync';

/** Syncs persons and notes between this computer and the user's account; part of `auth`. */
export const sync = {
  /** What the user has to be asked before `syncPush` or `syncPull`. */
  comparePersons: request<[], PersonComparison>(),
  /** The user agrees to sync the open archive with this account from now on. */
  syncArchiveWith: request<[uid: string], void>(),
  /** Fails if the account `isEmptied`, unless the user has agreed to fill it again. */
  syncPush: request<[settled?: SettledDifference[], mayBeEmptied?: boolean], SyncPushResult>(),
  syncPull: request<[settled?: SettledDifference[]], SyncPullResult>(),
  noteSyncConsent: request<[], boolean>(),
  setNoteSyncConsent: request<[granted: boolean], void>(),
  /** Tells what `noteSyncRun` would do, and changes no text. */
  noteSyncPreflight: request<[], NoteSyncPreflight>(),
  noteSyncRun: request<[], NoteSyncResult>(),
  /**
   * What the user has decided about `outdated` notes: the kept ones become new notes beside those of
   * the account, and the next run replaces the others.
   */
  settleOutdated: request<[kept: OutdatedNotes[]], void>(),
  /** `keep` makes the kept notes the newest version, so that the next run uploads them. */
  settleEmptied: request<[persons: EmptiedPerson[], answer: 'keep' | 'delete'], void>(),
};
