/*
 * Declares the requests for the groups of persons, which become members of `db`.
 */
import { request } from '../declare';
import type { PersonGroupRow } from '../records/groups';
import type { OkResult } from '../results';

/**
 * `addGroup` and `renameGroup` answer with an `OkResult`, so callers have to look at the answer.
 */
export const groups = {
  listGroups: request<[], PersonGroupRow[]>(),
  addGroup: request<[name: string], OkResult<{ group: PersonGroupRow }>>(),
  renameGroup: request<[id: number, name: string], OkResult>(),
  deleteGroup: request<[id: number], void>(),
  reorderGroups: request<[ids: number[]], void>(),
};
