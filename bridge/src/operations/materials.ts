import { event, request } from '../declare';
import type { RelayContext } from '../records/ai';
import type { MaterialItem, MaterialSyncResult } from '../records/materials';

/** Books, entry packs and skills that questions over the user's own providers draw on. */
export const materials = {
  /** Downloads nothing. */
  list: request<[], MaterialItem[]>(),
  sync: request<[opts?: { force?: boolean }], MaterialSyncResult>(),
  checkUpdates: request<[], MaterialSyncResult & { versionRefreshed: boolean }>(),
  /** Whether the chosen model has room for a skill beside what a question says of its charts. */
  hasRoomForSkill: request<[context: RelayContext], boolean>(),
  /** One of them has come, for a question or by itself. */
  onFetched: event<null>(),
};
