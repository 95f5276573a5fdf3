import { request } from '../declare';
import type {
  EmptiedPerson,
  NoteSyncPreflight,
  NoteSyncResult,
  PersonDifference,
  SettledDifference,
  SyncPullResult,
  SyncPushResult,
} from '../records/sync';

/** Syncs persons and notes between this computer and the user's account; part of `auth`. */
export const sync = {
  /** The differences that the user has to settle before `syncPush` or `syncPull`. */
  comparePersons: request<[], PersonDifference[]>(),
  syncPush: request<[settled?: SettledDifference[]], SyncPushResult>(),
  syncPull: request<[settled?: SettledDifference[]], SyncPullResult>(),
  noteSyncConsent: request<[], boolean>(),
  setNoteSyncConsent: request<[granted: boolean], void>(),
  /** Tells what `noteSyncRun` would do, and changes nothing. */
  noteSyncPreflight: request<[], NoteSyncPreflight>(),
  noteSyncRun: request<[], NoteSyncResult>(),
  /** `keep` makes the kept notes the newest version, so that the next run uploads them. */
  settleEmptied: request<[persons: EmptiedPerson[], answer: 'keep' | 'delete'], void>(),
};
