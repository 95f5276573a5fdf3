/*
 * Keeps the list of case categories, separately for each scope, and keeps the cases in step with
 * it. Cases refer to a category by its name and not by its id, so renaming or deleting one also
 * goes through both tables of cases, in the same transaction. Names are normalised before they are
 * compared or stored, and a name that only looks different counts as the same. The row marked as
 * fallback can't be deleted; `ensureCaseCategories` sets that mark and fills an empty scope.
 */
import type { CaseCategoryCounts, CaseCategoryRow } from '@vondrel/bridge';
import { isSameName } from '@vondrel/bridge/chinese';
import type { HandlersOf } from '../../lib/handlersOf';
import { changedRow } from '../changedRow';
import { getDb } from '../connection';
import { findNamed } from '../findNamed';
import { timeStamp } from '../stamps';
import {
  cascadeCaseCategory,
  countCases,
  normalizeCaseCategoryName,
  setCaseCategoryOne,
} from './cases';
import type { CaseTable } from './cases';

/** 六爻 and 奇门 cases share one list of categories. */
const CASE_CATEGORY_SCOPE = 'zhanbu';
const CASE_CATEGORY_COLS = 'id, scope, name, sortOrder, builtin, fallback';
/**
 * Must stay in the list of defaults: the row to be marked is recognised by this name, both when
 * the defaults are inserted and when the mark is added later.
 */
const FALLBACK = '其他';
const DEFAULT_CASE_CATEGORIES = [
  '感情',
  '事业',
  '财运',
  '婚姻家庭',
  '学业考试',
  '健康疾病',
  '出行平安',
  '官非诉讼',
  '寻人失物',
  FALLBACK,
];

export function listCaseCategories(scope?: string | null): CaseCategoryRow[] {
  return getDb()
    .prepare<[string], CaseCategoryRow>(
      `select ${CASE_CATEGORY_COLS} from case_category where scope = ? order by sortOrder, id`,
    )
    .all(normalizeScope(scope));
}

function getCaseCategory(id: number): CaseCategoryRow | undefined {
  return getDb()
    .prepare<[number], CaseCategoryRow>(
      `select ${CASE_CATEGORY_COLS} from case_category where id = ?`,
    )
    .get(id);
}

/**
 * Compares in code and not in SQL, because `findNamed` also matches other spellings of a name.
 * `exceptId` leaves out the category that is being renamed or deleted, so that it can't match
 * itself.
 */
function findCaseCategory(
  scope: string,
  name: string,
  exceptId: number | null = null,
): CaseCategoryRow | undefined {
  const others = listCaseCategories(scope).filter(({ id }) => id !== exceptId);
  return findNamed(others, name, (other) => other.name);
}

function normalizeScope(scope: unknown): string {
  // A scope of blanks only is trimmed to nothing and so also becomes the default.
  return (typeof scope === 'string' && scope.trim()) || CASE_CATEGORY_SCOPE;
}

/** Returns the existing category if there is one with this name. */
export function addCaseCategory(name: string, scope?: string | null): CaseCategoryRow {
  const inScope = normalizeScope(scope);
  const normalized = normalizeCaseCategoryName(name);
  if (!normalized) throw new Error('分类名不能为空');
  const existing = findCaseCategory(inScope, normalized);
  if (existing) return existing;
  const now = timeStamp();
  // New categories go to the end in steps of 10: after the defaults, which take 10 to 100, the
  // first one gets 110. In an empty scope it gets 10.
  return changedRow<CaseCategoryRow>(
    `insert into case_category (scope, name, sortOrder, builtin, fallback, createTime, updateTime)
     values (?, ?, (select ifnull(max(sortOrder), 0) + 10 from case_category where scope = ?),
       0, 0, ?, ?) returning ${CASE_CATEGORY_COLS}`,
    inScope,
    normalized,
    inScope,
    now,
    now,
  )!;
}

/** Also changes the name in the cases of the category. */
export function renameCaseCategory(id: number, name: string): void {
  const category = getCaseCategory(id);
  if (!category) throw new Error('分类不存在（可能已被删除）');
  const normalized = normalizeCaseCategoryName(name);
  if (!normalized) throw new Error('分类名不能为空');
  if (normalized === category.name) return;
  // Leaving out its own id allows a change of letter case only, such as 'Feng Shui' to 'FENG
  // SHUI'.
  if (findCaseCategory(category.scope, normalized, id)) {
    throw new Error(`已存在同名分类「${normalized}」`);
  }
  const db = getDb();
  // If only one of the two steps took effect, cases would bear a name that is no longer in the
  // list.
  db.transaction(() => {
    db.prepare('update case_category set name = ?, updateTime = ? where id = ?').run(
      normalized,
      timeStamp(),
      id,
    );
    refileCases(category.name, normalized);
  })();
}

/**
 * Must run in the transaction of the caller, since it changes two tables. An empty `newName`
 * leaves the cases without a category.
 */
function refileCases(oldName: string, newName: string): void {
  cascadeCaseCategory('user_liuyao_info', oldName, newName);
  cascadeCaseCategory('user_qimen_info', oldName, newName);
}

export function reorderCaseCategories(ids: number[]): void {
  const db = getDb();
  const now = timeStamp();
  const place = db.prepare('update case_category set sortOrder = ?, updateTime = ? where id = ?');
  // The ids 7 and 3 get the places 10 and 20. Categories that aren't in the list keep their old
  // number, and equal numbers are ordered by id.
  db.transaction(() => listOf(ids).forEach((id, at) => place.run((at + 1) * 10, now, id)))();
}

/** Its cases move to `reassignTo`, or become uncategorised. */
export function deleteCaseCategory(id: number, reassignTo?: string | null): void {
  const category = getCaseCategory(id);
  if (!category) return;
  const { name, scope } = category;
  if (category.fallback === 1) {
    throw new Error(`「${name}」是兜底分类，不能删除（可以改名或排序）`);
  }
  const target = normalizeCaseCategoryName(reassignTo);
  // The category itself is left out of the search, so naming it as its own heir finds nothing; the
  // message below tells this from an unknown name.
  const heir = target ? findCaseCategory(scope, target, id) : undefined;
  if (target && !heir) {
    throw new Error(
      isSameName(target, name) ? '目标分类与待删除的分类相同' : `目标分类「${target}」不存在`,
    );
  }
  const db = getDb();
  db.transaction(() => {
    // Writes the name as the heir's row has it, not as the page typed it, so that the cases match
    // that row exactly.
    refileCases(name, heir?.name ?? '');
    db.prepare('delete from case_category where id = ?').run(id);
  })();
  // Runs after the commit, so a failure here must not look like a failed deletion. If the last
  // category of the scope was deleted, the defaults are created again.
  try {
    ensureCaseCategories(scope);
  } catch (err) {
    console.error('[db] 删除分类后重建默认分类失败（删除本身已生效）：', err);
  }
}

export function countCasesByCategory(scope?: string | null): CaseCategoryCounts {
  if (scope && scope !== CASE_CATEGORY_SCOPE) {
    console.warn(`[db] countCasesByCategory 收到非默认 scope=${scope}（一期只有 zhanbu）`);
  }
  // The scope doesn't narrow the counts. Cases without a category are counted under the empty
  // name.
  return Object.fromEntries(countCases().map(({ category, count }) => [category, count]));
}

/** Changes all of the cases or, if one fails, none. */
export function bulkSetCaseCategory(uids: string[], name: string, system: string): void {
  // Resolved before the transaction, so an unknown system throws before anything is written.
  const table = caseTableOf(system);
  const category = normalizeCaseCategoryName(name);
  getDb().transaction(() => {
    for (const uid of listOf(uids)) setCaseCategoryOne(table, uid, category);
  })();
}

function caseTableOf(system: string): CaseTable {
  if (system === 'liuyao') return 'user_liuyao_info';
  if (system === 'qimen') return 'user_qimen_info';
  throw new Error(`未知的案例系统：${system}`);
}

/** Pages may send anything in place of a list. */
function listOf<Item>(value: Item[]): Item[] {
  return Array.isArray(value) ? value : [];
}

/** Creates the default categories if there are none, and marks the one that can't be deleted. */
export function ensureCaseCategories(scope = CASE_CATEGORY_SCOPE): void {
  const db = getDb();
  const categories = listCaseCategories(scope);
  if (categories.length === 0) {
    const now = new Date().toISOString();
    const insert = db.prepare(
      `insert into case_category (scope, name, sortOrder, builtin, fallback, createTime, updateTime)
       values (?, ?, ?, 1, ?, ?, ?)`,
    );
    db.transaction(() =>
      DEFAULT_CASE_CATEGORIES.forEach((name, at) =>
        insert.run(scope, name, (at + 1) * 10, name === FALLBACK ? 1 : 0, now, now),
      ),
    )();
    console.info(`[db] 已写入 ${DEFAULT_CASE_CATEGORIES.length} 条默认案例分类（scope=${scope}）`);
    return;
  }
  // Tests the mark and not the name, so a fallback that was renamed still counts.
  if (categories.some(({ fallback }) => fallback === 1)) return;
  // Only a built-in row is marked, so a category that a user added under the same name stays
  // deletable.
  const { changes } = db
    .prepare('update case_category set fallback = 1 where scope = ? and builtin = 1 and name = ?')
    .run(scope, FALLBACK);
  if (changes > 0) {
    console.info(`[db] 已把「${FALLBACK}」标为兜底分类（scope=${scope}，回填 ${changes} 行）`);
  }
}

export const caseCategoryHandlers: HandlersOf<'caseCategory'> = {
  list: listCaseCategories,
  counts: countCasesByCategory,
  add: addCaseCategory,
  save: addCaseCategory,
  rename: renameCaseCategory,
  remove: deleteCaseCategory,
  reorder: reorderCaseCategories,
  bulkSet: bulkSetCaseCategory,
};
