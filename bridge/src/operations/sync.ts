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

/** Persons and notes between this computer and the user's account; part of `auth`. */
export const sync = {
  /** Asked before either of the next two. */
  comparePersons: request<[], PersonDifference[]>(),
  syncPush: request<[settled?: SettledDifference[]], SyncPushResult>(),
  syncPull: request<[settled?: SettledDifference[]], SyncPullResult>(),
  noteSyncConsent: request<[], boolean>(),
  setNoteSyncConsent: request<[granted: boolean], void>(),
  /** What a run would do; changes nothing. */
  noteSyncPreflight: request<[], NoteSyncPreflight>(),
  noteSyncRun: request<[], NoteSyncResult>(),
  /** What is kept becomes the newest version; the next run sends it. */
  settleEmptied: request<[persons: EmptiedPerson[], answer: 'keep' | 'delete'], void>(),
};
