import { useState } from 'react';
import { CaseCategorySelect } from '../../archive/cases/CaseCategorySelect';
import { useFollowedCategory } from '../../archive/cases/categoryDictionary';
import { Toolbar } from '../../ui/Toolbar';

interface FilingBarProps {
  picked: number;
  /** How many of the picked cases are in the current list. Only these are filed. */
  listed: number;
  /** The empty text clears the category. */
  onFile: (category: string) => void;
  onClear: () => void;
}

/** Sets the category of all picked cases at once. */
export function FilingBar({ picked, listed, onFile, onClear }: FilingBarProps) {
  const [category, setCategory] = useState('');
  useFollowedCategory(category, (name) => setCategory(name ?? ''));
  return (
    <Toolbar>
      <b>{`已选 ${picked} 条案例${listed < picked ? `（当前列表中 ${listed} 条）` : ''}`}</b>
      <CaseCategorySelect label="批量分类" value={category} onChange={setCategory} />
      <button
        type="button"
        className="btn btn-primary"
        disabled={!category || listed === 0}
        onClick={() => onFile(category)}
      >
        设为该分类
      </button>
      <button type="button" className="btn" disabled={listed === 0} onClick={() => onFile('')}>
        清除分类
      </button>
      <button type="button" className="btn" onClick={onClear}>
        清空选择
      </button>
      <span className="hint">批量归类：选一批案例 → 选分类 → 设为该分类</span>
    </Toolbar>
  );
}
