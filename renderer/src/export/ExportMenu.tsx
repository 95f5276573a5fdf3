/*
 * Offers the export formats for a conversation or notes and reports how the export ended. A click
 * stores the button's rectangle, and the menu opens below its right edge. A pick then passes
 * through the optional confirmation, `runExport` and a message. The button is disabled from the
 * end of the confirmation until that message resolves.
 */
import { useState } from 'react';
import { useDialog } from '../ui/DialogProvider';
import { Menu } from '../ui/Menu';
import { type ExportAction, type ExportContent, runExport } from './runExport';

const EXPORT_ACTIONS: readonly { action: ExportAction; label: string; hint: string }[] = [
  { action: 'pdf', label: 'PDF', hint: '自动分页，适合打印与存档' },
  { action: 'html', label: 'HTML', hint: '单文件，含图片，浏览器可直接打开' },
  { action: 'png', label: '图片', hint: '整篇一张长图，适合分享' },
  { action: 'copy', label: '复制到剪切板', hint: '整篇一张长图，直接粘贴，不保存文件' },
];

interface ExportMenuProps extends ExportContent {
  /** Tooltip of the button. */
  btnTitle?: string;
  /** Returns the charts in the answers as HTML. Called when the user picks a format. */
  collectChartHtml?: () => (string | null)[];
  /** Called first. Nothing is exported unless it resolves to true. */
  confirmBeforeExport?: () => Promise<boolean>;
}

/** 导出: exports a conversation or notes as a document or a picture. */
export function ExportMenu(props: ExportMenuProps) {
  const { btnTitle, collectChartHtml, confirmBeforeExport, ...content } = props;
  const { alert } = useDialog();
  const [openAt, setOpenAt] = useState<DOMRect | null>(null);
  const [isBusy, setBusy] = useState(false);
  // One filled list is enough to export; a missing list counts as empty.
  const isEmpty = !content.chat?.length && !content.notes?.length;

  const pick = async (action: ExportAction) => {
    // Stands before `setBusy`, so a refusal leaves the button as it was.
    if (confirmBeforeExport && !(await confirmBeforeExport())) return;
    setBusy(true);
    try {
      // The charts are collected here and not during rendering, so they are read after the
      // confirmation.
      const answer = await runExport(action, content, collectChartHtml?.());
      // A cancelled export ends without a message, and `finally` still enables the button again.
      if (answer.canceled) return;
      // A success without a `filePath` is reported as a copy to the clipboard.
      if (!answer.ok) await alert(answer.error, '导出失败');
      else if (answer.filePath) await alert(`已导出到：\n${answer.filePath}`, '导出成功');
      else {
        const picture = `整篇长图${answer.hasPlate ? '（含盘面）' : ''}`;
        await alert(`${picture}已复制到剪切板，可直接粘贴到聊天窗口或文档。`, '已复制到剪切板');
      }
    } finally {
      setBusy(false);
    }
  };
  return (
    <>
      <button
        type="button"
        className="btn btn-bare"
        title={btnTitle ?? '导出为 PDF / HTML / 图片'}
        aria-haspopup="menu"
        disabled={isBusy || isEmpty}
        onClick={(event) => setOpenAt(event.currentTarget.getBoundingClientRect())}
      >
        {isBusy ? '导出中…' : '导出'}
      </button>
      {openAt && (
        <Menu
          x={openAt.right}
          y={openAt.bottom + 4}
          endsAtX
          label="导出"
          items={EXPORT_ACTIONS.map(({ action, label, hint }) => ({
            label,
            hint,
            apart: action === 'copy',
            onPick: () => void pick(action),
          }))}
          onClose={() => setOpenAt(null)}
        />
      )}
    </>
  );
}
