import { event, request } from '../declare';
import type { KeptChange } from '../records/kept';
import type { OkResult } from '../results';

/** What was entered and is not saved yet: drafts, open tabs, casts. It is there after a power cut. */
export const kept = {
  /** By key, the latest last. */
  getAll: request<[], Record<string, string>>(),
  /** Without a text the key is removed. Answers when the change is on the disk. */
  keep: request<[key: string, text: string | null], OkResult>(),
  /** Another window has changed one. */
  onChanged: event<KeptChange>(),
};
