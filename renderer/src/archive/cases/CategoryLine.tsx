/*
 * Draws a category in one of two forms: a line with its buttons, or a text field while it is being
 * renamed. Neither component keeps any state or changes data; both report through callbacks, so
 * the parent decides which form is shown and holds the text being typed. While `isBusy` is set,
 * the buttons of both forms are disabled.
 */
import type { CaseCategoryRow } from '@vondrel/bridge';
import { caseCategoryLabel } from './categoryNames';

interface CategoryLineProps {
  row: CaseCategoryRow;
  /**
   * Six-line and qimen cases together; the titles for renaming and deleting quote it as the number
   * of cases affected.
   */
  count: number;
  isBusy: boolean;
  /** Absent at the end of the list. */
  onUp: (() => void) | undefined;
  onDown: (() => void) | undefined;
  onRename: () => void;
  onDelete: () => void;
}

/** A category in the manager's list. */
export function CategoryLine(props: CategoryLineProps) {
  const { row, count, isBusy, onUp, onDown, onRename, onDelete } = props;
  const label = caseCategoryLabel(row.name);
  // Changes only the title and the `data-refused` mark. The delete button stays enabled and still
  // calls `onDelete` for the fallback category, so the refusal is up to the caller.
  const isFallback = row.fallback === 1;
  return (
    <>
      <span className="category-name" title={label}>
        {label}
      </span>
      {row.builtin === 1 ? (
        <span className="badge" title="内置分类（可改名、排序）">
          内置
        </span>
      ) : (
        <span className="badge badge-brand" title="自己新建的分类">
          自建
        </span>
      )}
      <span
        className="category-count"
        title={`该分类下共有 ${count} 条案例（六爻 + 奇门合计）`}
      >{`${count} 条`}</span>
      <button
        type="button"
        className="btn-icon"
        title="上移"
        aria-label={`上移：${label}`}
        disabled={isBusy || !onUp}
        onClick={onUp}
      >
        ↑
      </button>
      <button
        type="button"
        className="btn-icon"
        title="下移"
        aria-label={`下移：${label}`}
        disabled={isBusy || !onDown}
        onClick={onDown}
      >
        ↓
      </button>
      <button
        type="button"
        className="link"
        title={`改名（该分类下 ${count} 条案例会一并更新）`}
        disabled={isBusy}
        onClick={onRename}
      >
        改名
      </button>
      <button
        type="button"
        className="link link-danger"
        title={
          isFallback
            ? `「${label}」是兜底分类，不能删除（可以改名或排序）`
            : `删除（该分类下 ${count} 条案例会变为「未分类」）`
        }
        data-refused={isFallback || undefined}
        disabled={isBusy}
        onClick={onDelete}
      >
        删除
      </button>
    </>
  );
}

interface NameEntryProps {
  /**
   * The field shows just this text, so the parent must pass back what `onChange` reports, or
   * typing has no effect.
   */
  text: string;
  isBusy: boolean;
  onChange: (text: string) => void;
  onOk: () => void;
  onCancel: () => void;
}

/** The same while it is being renamed. */
export function NameEntry({ text, isBusy, onChange, onOk, onCancel }: NameEntryProps) {
  // The field takes the focus when it appears, and `onFocus` then selects the whole name, so
  // typing replaces it at once.
  return (
    <>
      <input
        className="field"
        aria-label="分类名"
        maxLength={40}
        autoFocus
        onFocus={({ currentTarget }) => currentTarget.select()}
        value={text}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => {
          // Keys other than Enter and Escape find no function here and go on to the field as
          // usual. During composition both keys belong to the input method, so they must not end
          // the renaming.
          const run = { Enter: onOk, Escape: onCancel }[event.key];
          if (!run || event.nativeEvent.isComposing) return;
          // Escape ends the renaming and not the dialog; Enter answers no question that follows.
          event.preventDefault();
          run();
        }}
      />
      <button type="button" className="link" disabled={isBusy} onClick={onOk}>
        确定
      </button>
      <button type="button" className="link" disabled={isBusy} onClick={onCancel}>
        取消
      </button>
    </>
  );
}
