import { event, request } from '../declare';
import type { KeptChange } from '../records/kept';
import type { OkResult } from '../results';

/**
 * Keeps what the user has entered but not saved yet: drafts, open tabs, casts. It survives a power
 * cut.
 */
export const kept = {
  /** All texts by key, the newest last. */
  getAll: request<[], Record<string, string>>(),
  /** Removes the key if `text` is null. Resolves when the change is on the disk. */
  keep: request<[key: string, text: string | null], OkResult>(),
  /**
   * Stores a draft in the archive if it replaces nothing there, as a new note. Resolves to false if
   * it has to stay a draft. Pages ask for it when the user leaves the text; a closed window can't.
   */
  storeNew: request<[key: string], boolean>(),
  /** Another window has changed a text. */
  onChanged: event<KeptChange>(),
};
