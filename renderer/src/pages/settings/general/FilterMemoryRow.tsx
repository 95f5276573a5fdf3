/*
 * Shows the remembered category filter and lets the user clear it. An empty setting means that
 * nothing is remembered: it is shown as 全部 and disables the button, and clearing writes that same
 * empty value.
 */
import { useActions, useApp } from '../../../app';
import { readSetting } from '../../../settings/table';
import { FormRow } from '../../../ui/FormRow';

/** The category that the Library remembers for its list of cases. */
export function FilterMemoryRow() {
  const category = useApp((app) => readSetting(app.settings, 'library.caseCategory'));
  const { setSettingValue } = useActions();
  return (
    <FormRow
      label="档案库分类筛选记忆"
      note="你在档案库「测卦」里选的分类筛选会记在这里（「未分类」这一档不记忆）"
    >
      <span>{category || '全部'}</span>
      <button
        type="button"
        className="btn"
        title="清除后档案库打开时的分类筛选回到「全部」"
        disabled={!category}
        onClick={() => setSettingValue('library.caseCategory', '')}
      >
        清除记忆
      </button>
    </FormRow>
  );
}
