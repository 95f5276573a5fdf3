/*
 * Puts the category of a case into a form row: a select, an inline entry for a new name and a way
 * into the category manager. The chosen name, the entry text and the message live in the caller's
 * `choice`, so the surrounding form can settle them when it saves; only whether the manager is
 * open is kept here. The dictionary rows come from a shared hook and serve to detect a name that
 * the dictionary lacks, which the user can then add with one click.
 */
import { errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { FormRow } from '../../ui/FormRow';
import { CaseCategoryManager } from './CaseCategoryManager';
import { CaseCategorySelect } from './CaseCategorySelect';
import { addCategory, useCaseCategories } from './categoryDictionary';
import type { CategoryChoice } from './useCategoryChoice';

interface CaseCategoryFieldProps {
  choice: CategoryChoice;
  /** Explains what the category does in this form. */
  hint?: string;
  showCounts?: boolean;
  disabled?: boolean;
}

/** A form row for the category of a case. The user can also create a new one. */
export function CaseCategoryField({ choice, hint, showCounts, disabled }: CaseCategoryFieldProps) {
  const { name, pick, entry, setEntry, isBusy, message, tell, create } = choice;
  const { rows, error } = useCaseCategories();
  const [isManaging, setManaging] = useState(false);

  // `every` is true for an empty list, so without the length check each name would be reported as
  // unknown while no rows are there. With rows 事业 and 财运, the name 感情 gives true; with no rows or
  // after an error it gives false.
  const isForeign =
    name !== '' && !error && rows.length > 0 && rows.every((row) => row.name !== name);
  // `undefined` closes the entry and brings the two buttons back, whereas an empty string is an
  // open entry with nothing typed yet.
  const leaveEntry = () => {
    setEntry(undefined);
    tell('');
  };
  const adopt = async () => {
    try {
      // Selects the name that `addCategory` returns, not the one passed in. If adding fails,
      // `pick` is not reached and the selection stays as it was.
      pick((await addCategory(name)).name);
      tell(`已把「${name}」加入分类字典（六爻与奇门都立刻可选）`);
    } catch (failure) {
      tell(`加入分类字典失败：${errMsg(failure)}`);
    }
  };
  return (
    <FormRow label="分类" note={hint}>
      <CaseCategorySelect
        label="分类"
        value={name}
        onChange={pick}
        allowEmpty={false}
        showCounts={showCounts}
        disabled={disabled}
      />
      {entry === undefined ? (
        <>
          <button
            type="button"
            className="btn"
            title="新建一个分类并立即选中（六爻与奇门都立刻可选）"
            disabled={disabled}
            onClick={() => {
              setEntry('');
              tell('');
            }}
          >
            ＋新建分类
          </button>
          <button
            type="button"
            className="link"
            title="新建 / 改名（案例一并更新）/ 排序 / 删除"
            disabled={disabled}
            onClick={() => {
              setManaging(true);
              tell('');
            }}
          >
            管理分类 ›
          </button>
        </>
      ) : (
        <span className="category-entry">
          <input
            className="field"
            aria-label="新分类名"
            placeholder="新分类名（≤32 字）"
            maxLength={40}
            autoFocus
            disabled={disabled}
            value={entry}
            onChange={(event) => setEntry(event.target.value)}
            onKeyDown={(event) => {
              // With an input method, Enter and Escape belong to the text being composed. Without
              // this check, confirming Chinese characters would already create the category.
              if (event.nativeEvent.isComposing) return;
              if (event.key !== 'Enter' && event.key !== 'Escape') return;
              event.preventDefault();
              if (event.key === 'Enter') void create();
              else leaveEntry();
            }}
          />
          <button
            type="button"
            className="btn"
            disabled={disabled || isBusy}
            onClick={() => void create()}
          >
            确定
          </button>
          <button type="button" className="btn" disabled={disabled} onClick={leaveEntry}>
            取消
          </button>
        </span>
      )}
      {isForeign && (
        <p className="form-note category-line">
          {`「${name}」不在分类字典里（保存后档案库不会按它筛选）。`}
          <button type="button" className="link" disabled={disabled} onClick={() => void adopt()}>
            加入分类字典
          </button>
        </p>
      )}
      {message && (
        <p className="form-note category-line" role="status">
          {message}
        </p>
      )}
      {isManaging && <CaseCategoryManager onClose={() => setManaging(false)} />}
    </FormRow>
  );
}
