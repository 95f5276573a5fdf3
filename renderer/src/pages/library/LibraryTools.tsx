/*
 * Supplies the page's tools: the search field, the sync buttons, the export, the history of
 * summaries and the button for a new person. The keyword belongs to the caller, and only the
 * export is carried out here, with its result told in an alert.
 */
import { errMsg } from '@vondrel/bridge';
import { useOneAtATime } from '../../lib/useOneAtATime';
import { useDialog } from '../../ui/DialogProvider';
import { SearchField } from '../../ui/SearchField';
import { SyncButtons } from './sync/SyncButtons';

interface LibraryToolsProps {
  keyword: string;
  onKeyword: (keyword: string) => void;
  /** Called when the user presses the down arrow in the search field. */
  onLeaveSearch: () => void;
  onAdd: () => void;
  /** Opens the stored summaries of several charts. */
  onSummaries: () => void;
}

export function LibraryTools({
  keyword,
  onKeyword,
  onLeaveSearch,
  onAdd,
  onSummaries,
}: LibraryToolsProps) {
  const exportPersons = useExport();
  const runOne = useOneAtATime();
  return (
    <>
      <SearchField
        placeholder="搜索姓名 / 八字 / 出生日期"
        autoFocus
        value={keyword}
        onChange={(event) => onKeyword(event.target.value)}
        onKeyDown={(event) => {
          // While an input method is composing, the arrow keys choose among its candidates, so the
          // focus must stay in the field.
          if (event.key !== 'ArrowDown' || event.nativeEvent.isComposing) return;
          // Keeps the browser from also handling the key once the focus has moved.
          event.preventDefault();
          onLeaveSearch();
        }}
      />
      <SyncButtons />
      <button type="button" className="btn btn-bare" onClick={() => void runOne(exportPersons)}>
        导出
      </button>
      <button
        type="button"
        className="btn btn-bare"
        title="查看本机生成过的多盘规律总结（只存本机，可回看与删除）"
        onClick={onSummaries}
      >
        多盘总结历史
      </button>
      <button type="button" className="btn btn-primary" onClick={onAdd}>
        ＋ 添加档案
      </button>
    </>
  );
}

/** Exports all persons, not only those that the page shows. */
function useExport(): () => Promise<void> {
  const { alert } = useDialog();
  return async () => {
    try {
      const answer = await desk.db.exportDataPlain();
      // The user closed the file choice, so there is nothing to report.
      if (answer.canceled) return;
      await alert(`导出成功：共 ${answer.count} 条命盘，已保存到 ${answer.filePath}`);
    } catch (error) {
      await alert(`导出失败：${errMsg(error)}`);
    }
  };
}
