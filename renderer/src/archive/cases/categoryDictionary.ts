import { type CaseCategoryCounts, type CaseCategoryRow, errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { defaultCaseCategoryName } from './categoryNames';

/** The categories of six-line and qimen cases, which share them. */
export interface CaseCategoryDict {
  /** In the user's order. */
  rows: readonly CaseCategoryRow[];
  /**
   * Number of cases of both kinds in each category. The empty name stands for those without one.
   */
  counts: CaseCategoryCounts;
  error: string;
}

/** `to` is null if the category was deleted. */
type Moved = (from: string, to: string | null) => void;

// Shared by the whole window, because a page may have twenty fields for a category.
let dict: CaseCategoryDict = { rows: [], counts: {}, error: '' };
let latest = 0;
let firstRead: Promise<void> | undefined;
const watchers = new Set<() => void>();
const followers = new Set<Moved>();

/** The categories, which are empty until they are loaded. The component follows all changes. */
export const useCaseCategories = (): CaseCategoryDict =>
  useSyncExternalStore(subscribeCaseCategories, () => dict);

/** The name of the category 其他, for texts that mention it. */
export const useFallbackName = (): string =>
  defaultCaseCategoryName(useCaseCategories().rows) || '其他';

function subscribeCaseCategories(watcher: () => void): () => void {
  watchers.add(watcher);
  if (!firstRead) {
    desk.db.onChanged(({ subjects }) => {
      if (subjects.includes('cases') || subjects.includes('caseCategories'))
        void loadCaseCategoryDict();
    });
    firstRead = loadCaseCategoryDict();
  } else if (dict.error) void loadCaseCategoryDict();
  return () => watchers.delete(watcher);
}

/** Waits for the first read, because the user may not have seen the categories yet. */
export async function readCaseCategories(): Promise<readonly CaseCategoryRow[]> {
  await firstRead;
  return dict.rows;
}

/**
 * Calls `onMove` with the new name when any window renames the chosen category, or with null when
 * it is deleted.
 */
export function useFollowedCategory(
  name: string | null,
  onMove: (name: string | null) => void,
): void {
  const hear = useEffectEvent<Moved>((from, to) => {
    if (from === name) onMove(to);
  });
  useEffect(() => {
    const follower: Moved = (from, to) => hear(from, to);
    followers.add(follower);
    return () => void followers.delete(follower);
  }, []);
}

async function loadCaseCategoryDict(): Promise<void> {
  const run = ++latest;
  try {
    const [rows, counts] = await Promise.all([
      desk.caseCategory.list(),
      desk.caseCategory.counts(),
    ]);
    if (run === latest) show({ rows, counts, error: '' });
  } catch (error) {
    if (run === latest) show({ ...dict, error: `读取案例分类失败：${errMsg(error)}` });
  }
}

function show(next: CaseCategoryDict): void {
  const before = dict.rows;
  dict = next;
  const names = new Map(next.rows.map(({ id, name }) => [id, name]));
  for (const { id, name } of before) {
    const now = names.get(id) ?? null;
    if (now !== name) for (const follower of followers) follower(name, now);
  }
  for (const watcher of watchers) watcher();
}

/** Resolves to the existing category if there is one of that name. */
export async function addCategory(name: string): Promise<CaseCategoryRow> {
  const row = await desk.caseCategory.add(name);
  await loadCaseCategoryDict();
  return row;
}

/** Also changes the category of its cases. */
export async function renameCategory(row: CaseCategoryRow, name: string): Promise<void> {
  await desk.caseCategory.rename(row.id, name);
  await loadCaseCategoryDict();
}

/** Keeps its cases, which then have no category. */
export async function removeCategory(row: CaseCategoryRow): Promise<void> {
  await desk.caseCategory.remove(row.id);
  await loadCaseCategoryDict();
}

/** Shows the new order at once. If it cannot be stored, the old one is shown again. */
export async function orderCategories(rows: readonly CaseCategoryRow[]): Promise<void> {
  latest++;
  show({ ...dict, rows });
  try {
    await desk.caseCategory.reorder(rows.map(({ id }) => id));
  } finally {
    await loadCaseCategoryDict();
  }
}
