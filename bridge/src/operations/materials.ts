import { event, request } from '../declare';
import type { RelayContext } from '../records/ai';
import type { MaterialItem, MaterialSyncResult } from '../records/materials';

/** Books, entry packs and skills for questions to the user's own providers. */
export const materials = {
  /** Downloads nothing. */
  list: request<[], MaterialItem[]>(),
  /**
   * Which of the chosen books and the skill are not on this computer. With `downloads` it first
   * tries to get them.
   */
  missing: request<
    [chosen: { books: string[]; skillId?: string }, downloads?: boolean],
    string[]
  >(),
  sync: request<[opts?: { force?: boolean }], MaterialSyncResult>(),
  checkUpdates: request<[], MaterialSyncResult & { versionRefreshed: boolean }>(),
  /** Whether the chosen model has room for a skill beside the facts of the charts in `context`. */
  hasRoomForSkill: request<[context: RelayContext], boolean>(),
  /** A book, entry pack or skill was downloaded, for a question or automatically. */
  onFetched: event<null>(),
};
