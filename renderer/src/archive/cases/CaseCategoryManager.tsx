/*
 * Feeds the case categories into the general list dialog. Rows and counts from the dictionary
 * become display entries, and the user's changes go back to the editing hook. The dialog refers to
 * entries by id, while the hook's functions for renaming, removing and ordering take whole rows,
 * so ids are looked up in the present rows on the way.
 */
import type { CaseCategoryRow } from '@vondrel/bridge';
import type { Change } from '../manager/useChanges';
import { ListManager } from '../manager/ListManager';
import { useCaseCategories, useFallbackName } from './categoryDictionary';
import { caseCategoryLabel } from './categoryNames';
import { useCategoryEditing } from './useCategoryEditing';

/** The dialog for editing the categories, which both kinds of case share. */
export function CaseCategoryManager({ onClose }: { onClose: () => void }) {
  const { rows, counts, error } = useCaseCategories();
  const fallback = useFallbackName();
  const { isBusy, add, rename, remove, order } = useCategoryEditing();
  // There is always at least one category, so an empty list is not loaded yet.
  const isRead = rows.length > 0 || error !== '';
  // Cases without a category are counted under the empty name, which has no row of its own.
  const unfiled = counts[''] ?? 0;
  // Starts from the unfiled cases, as no row would add them. With 2 unfiled, 3 in 事业 and no count
  // for 财运, the total is 2 + 3 + 0 = 5.
  const total = rows.reduce((sum, { name }) => sum + (counts[name] ?? 0), unfiled);
  // If the row is no longer in the list, this resolves to undefined and `change` is not called.
  const withRow = async (wanted: number, change: (row: CaseCategoryRow) => Change) => {
    const row = rows.find(({ id }) => id === wanted);
    return row && change(row);
  };
  return (
    <ListManager
      title="案例分类管理"
      noun="分类"
      about={
        <>
          分类字典<b>六爻与奇门共用一套</b>
          ：在这里新建的分类，六爻页与奇门页立刻都能选到。改名会一并更新该分类下的案例；删除后案例变为「未分类」（案例不会被删）。
        </>
      }
      placeholder="新分类名（≤32 字；如：感情 / 事业 / 财运）"
      entries={
        isRead ? rows.map((row) => entryOf(row, counts[row.name] ?? 0, fallback)) : undefined
      }
      none="分类字典是空的（可在上方新建分类）。"
      total={`共 ${rows.length} 个分类 · 未分类 ${unfiled} 条 · 案例合计 ${total} 条`}
      totalNote={`「未分类」不是字典里的一项：指从未标过分类的案例（与「${fallback}」是两个语义）`}
      error={error}
      escapeEnds="rename"
      changes={{
        isBusy,
        add,
        rename: (id, name) => withRow(id, (row) => rename(row, name)),
        remove: (id) => withRow(id, remove),
        // Keeps the order of `ids` and drops those without a row: with rows 1, 2, 3, the ids 3, 9,
        // 1 give rows 3 and 1.
        order: (ids) => order(ids.flatMap((wanted) => rows.filter(({ id }) => id === wanted))),
      }}
      onClose={onClose}
    />
  );
}

function entryOf(
  { id, name, builtin, fallback }: CaseCategoryRow,
  count: number,
  fallbackName: string,
) {
  const label = caseCategoryLabel(name);
  // The row stores its flags as numbers, so they are compared with 1.
  const isKept = fallback === 1;
  return {
    id,
    name: label,
    badge:
      builtin === 1 ? (
        <span
          className="badge"
          title={`内置分类（可改名 / 排序，不可删的只有「${fallbackName}」）`}
        >
          内置
        </span>
      ) : (
        <span className="badge badge-brand" title="用户自建分类">
          自建
        </span>
      ),
    count: `${count} 条`,
    countNote: `该分类下共有 ${count} 条案例（六爻 + 奇门合计）`,
    renameNote: `改名（该分类下 ${count} 条案例会一并更新）`,
    deleteNote: isKept
      ? `「${label}」是兜底分类，不能删除（可以改名或排序）`
      : `删除（该分类下 ${count} 条案例会变为「未分类」）`,
    isKept,
  };
}
