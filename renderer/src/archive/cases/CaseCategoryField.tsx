import { errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { FormRow } from '../../ui/FormRow';
import { CaseCategoryManager } from './CaseCategoryManager';
import { CaseCategorySelect } from './CaseCategorySelect';
import { addCategory, useCaseCategories, useFollowedCategory } from './categoryDictionary';
import { caseCategoryLabel } from './categoryNames';
import { useCategoryEditing } from './useCategoryEditing';

interface CaseCategoryFieldProps {
  value: string;
  onChange: (name: string) => void;
  /** What the category means for this form. */
  hint?: string;
  showCounts?: boolean;
  disabled?: boolean;
}

/** The line of a form that files a case: a category, perhaps a new one. */
export function CaseCategoryField(props: CaseCategoryFieldProps) {
  const { value, onChange, hint, showCounts, disabled } = props;
  const { rows, error } = useCaseCategories();
  const { add, isBusy } = useCategoryEditing();
  const [entry, setEntry] = useState<string>();
  const [message, setMessage] = useState('');
  const [isManaging, setManaging] = useState(false);
  useFollowedCategory(value, (name) => onChange(name ?? ''));

  const isForeign =
    value !== '' && !error && rows.length > 0 && rows.every(({ name }) => name !== value);
  const leaveEntry = () => {
    setEntry(undefined);
    setMessage('');
  };
  const create = async () => {
    if (!entry?.trim()) return setMessage('分类名不能为空');
    const outcome = await add(entry);
    if (!outcome) return;
    if (outcome.name === undefined) return setMessage(outcome.text);
    onChange(outcome.name);
    setEntry(undefined);
    setMessage(`已选中「${caseCategoryLabel(outcome.name)}」`);
  };
  const adopt = async () => {
    try {
      onChange((await addCategory(value)).name);
      setMessage(`已把「${value}」加入分类字典（六爻与奇门都立刻可选）`);
    } catch (failure) {
      setMessage(`加入分类字典失败：${errMsg(failure)}`);
    }
  };
  return (
    <FormRow label="分类" note={hint}>
      <CaseCategorySelect
        label="分类"
        value={value}
        onChange={onChange}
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
              setMessage('');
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
              setMessage('');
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
          {`「${value}」不在分类字典里（保存后档案库不会按它筛选）。`}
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
