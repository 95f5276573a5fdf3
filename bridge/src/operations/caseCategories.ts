/*
 * Declares the requests by which pages list, count and edit the categories of cases, and file many
 * cases under one at once.
 */
import { request } from '../declare';
import type { CaseCategoryCounts, CaseCategoryRow, CaseSystem } from '../records/caseCategories';

/**
 * `bulkSet` is the only one that rearranges its arguments: a page passes `system` first, but the
 * handler gets `uids`, `name`, `system`.
 */
export const caseCategory = {
  list: request<[scope?: string], CaseCategoryRow[]>(),
  counts: request<[scope?: string], CaseCategoryCounts>(),
  add: request<[name: string, scope?: string], CaseCategoryRow>(),
  /** The same as `add`. */
  save: request<[name: string, scope?: string], CaseCategoryRow>(),
  rename: request<[id: number, name: string], void>(),
  remove: request<[id: number, reassignTo?: string | null], void>(),
  reorder: request<[ids: number[]], void>(),
  bulkSet: request<
    [system: CaseSystem, uids: string[], name: string],
    void,
    [uids: string[], name: string, system: CaseSystem]
  >((system, uids, name) => [uids, name, system]),
};
