/*
 * Declares the requests that touch and list chart snapshots, as members of `db`.
 */
import { request } from '../declare';
import type { PanType, ShushuId, SnapshotRow } from '../records/snapshots';

export const snapshots = {
  touchSnapshot: request<[personUid: string, shushuId: ShushuId, panType: PanType], void>(),
  listSnapshots: request<[limit?: number], SnapshotRow[]>(),
};
