import { request } from '../declare';
import type {
  NoteSyncCounts,
  NoteSyncPreflight,
  SyncPullResult,
  SyncPushResult,
} from '../records/sync';

/** Persons and notes between this computer and the user's account; part of `auth`. */
export const sync = {
  syncPush: request<[], SyncPushResult>(),
  syncPull: request<[], SyncPullResult>(),
  noteSyncConsent: request<[], boolean>(),
  setNoteSyncConsent: request<[granted: boolean], void>(),
  /** What a run would do; changes nothing. */
  noteSyncPreflight: request<[], NoteSyncPreflight>(),
  noteSyncRun: request<[], NoteSyncCounts>(),
};
