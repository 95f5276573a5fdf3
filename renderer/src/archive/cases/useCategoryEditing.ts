/*
 * Turns edits of the case categories into stored changes, each with a text that tells the user the
 * outcome. Adding, renaming and removing share one `run`; each checks the request first, then
 * stores it through the category dictionary, which reloads itself afterwards. Their checks use the
 * names and counts of the last render, except that removal counts the cases anew. Renaming and
 * removing end by adjusting the Library's remembered filter.
 */
import type { CaseCategoryRow } from '@vondrel/bridge';
import { useActions, useReadApp } from '../../app';
import { readSetting } from '../../settings/table';
import { confirmPresent } from '../../ui/confirmPresent';
import { useDialog } from '../../ui/DialogProvider';
import { attempt, type Change, done, refused, useChanges } from '../manager/useChanges';
import {
  addCategory,
  orderCategories,
  removeCategory,
  renameCategory,
  useCaseCategories,
} from './categoryDictionary';
import {
  caseCategoryLabel as labelOf,
  caseCategoryNameTaken,
  isFallbackCaseCategory,
  normalizeCaseCategoryName,
  validateCaseCategoryName,
} from './categoryNames';

export interface CategoryEditing {
  /** A change is running. Until it ends, other changes are ignored, except for the order. */
  isBusy: boolean;
  /** Each resolves to undefined if the user cancels. */
  add: (text: string) => Change;
  rename: (row: CaseCategoryRow, text: string) => Change;
  remove: (row: CaseCategoryRow) => Change;
  order: (rows: readonly CaseCategoryRow[]) => Change;
}

/** Changes the categories. Asks the user first if cases are changed too. */
export function useCategoryEditing(): CategoryEditing {
  const { rows, counts } = useCaseCategories();
  const { confirm, confirmHarmless } = useDialog();
  const follow = useFilterMemory();
  const { isBusy, run } = useChanges();

  return {
    isBusy,

    add: (text) =>
      run('新建分类失败', async () => {
        const problem = validateCaseCategoryName(text);
        if (problem) return refused(problem);
        const wanted = normalizeCaseCategoryName(text);
        // Decided before the call, because `addCategory` resolves to a row in both cases and the
        // reloaded list then contains the name anyway.
        const isKnown = caseCategoryNameTaken(rows, null, wanted);
        const { name } = await addCategory(wanted);
        const label = labelOf(name);
        const told = isKnown
          ? `已存在同名分类「${label}」，直接复用它（未新建）`
          : `已新建分类「${label}」——六爻与奇门立刻都能选到`;
        // The name is that of the returned row, not the typed text, and `useCategoryChoice` picks
        // the category by it.
        return { ...done(told), name, isKnown };
      }),

    rename: (row, text) =>
      run('改名失败', async () => {
        const problem = validateCaseCategoryName(text);
        if (problem) return refused(problem);
        const name = normalizeCaseCategoryName(text);
        if (name === row.name) return done('');
        // The row itself is left out, so a category can change to a spelling that counts as the
        // same name.
        if (caseCategoryNameTaken(rows, row.id, name)) {
          return refused(
            `已存在同名分类「${name}」，请换一个名字（合并分类会悄悄把两批案例并到一起）`,
          );
        }
        const count = counts[row.name] ?? 0;
        const question = `「${row.name}」下有 ${count} 条案例，改名后这些案例会一并改为「${name}」（六爻和奇门）。\n\n确定改名吗？`;
        if (count > 0 && !(await confirmHarmless(question, '重命名分类'))) return undefined;
        await renameCategory(row, name);
        follow(row.name, name);
        const followed = count > 0 ? `，${count} 条案例已一并更新` : '';
        return done(`已改名：「${row.name}」→「${name}」${followed}`);
      }),

    remove: (row) =>
      run('删除失败', async () => {
        const { name } = row;
        if (isFallbackCaseCategory(row)) {
          return refused(`「${name}」是兜底分类，不能删除（可以改名或排序）`);
        }
        let count = 0;
        // Each call also updates `count`, which lies outside so that the closing text can use the
        // number from the latest reading.
        const read = async () => {
          count = (await desk.caseCategory.counts())[name] ?? 0;
          return count > 0
            ? `「${name}」下有 ${count} 条案例，删除后这些案例会变为「未分类」（案例本身不会被删除，之后可在档案库批量重新归类）。\n\n确定删除该分类吗？`
            : `「${name}」下没有案例，确定删除该分类吗？`;
        };
        if (!(await confirmPresent(await read(), read, (text) => confirm(text, '删除分类'))))
          return undefined;
        await removeCategory(row);
        // The empty text filters for cases without a category, which is what the cases of the
        // removed one have become.
        follow(name, '');
        return done(`已删除「${name}」${count > 0 ? `，${count} 条案例已变为「未分类」` : ''}`);
      }),

    // The new order is shown at once, so the user can go on before it is stored.
    order: (next) =>
      attempt('排序保存失败', async () => {
        // If storing fails, this rejects only after the dictionary has been loaded again, so the
        // error text follows the reload.
        await orderCategories(next);
        return done('排序已保存');
      }),
  };
}

/** The Library remembers its category filter by name, so that is renamed too. */
function useFilterMemory(): (from: string, to: string) => void {
  const readApp = useReadApp();
  const { setSettingValue } = useActions();
  return (from, to) => {
    // The settings are read at the time of the call, because the filter may have changed while a
    // dialog was open.
    if (readSetting(readApp().settings, 'library.caseCategory') === from) {
      setSettingValue('library.caseCategory', to);
    }
  };
}
