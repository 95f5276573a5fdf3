import { request } from '../declare';
import type { MaterialItem, MaterialSyncResult } from '../records/materials';

/** Books, entry packs and skills that questions over the user's own providers draw on. */
export const materials = {
  /** Downloads nothing. */
  list: request<[], MaterialItem[]>(),
  sync: request<[opts?: { force?: boolean }], MaterialSyncResult>(),
  checkUpdates: request<[], MaterialSyncResult & { versionRefreshed: boolean }>(),
};
