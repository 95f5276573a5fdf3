import type { StudyChatListRow } from '@vondrel/bridge';
import { useEffect } from 'react';
import { useReadApp } from '../../../app';
import { friendlyAiError } from '../../../study/answer/friendlyAiError';
import type { Report, ReportRow } from '../../../study/report/report';
import { useReport } from '../../../study/report/useReport';
import { useDialog } from '../../../ui/DialogProvider';
import { type Pattern, PATTERN_SCENE, patternOfChat } from './patternOrder';

interface PatternReport {
  report: Report<Pattern>;
  open: (row: StudyChatListRow) => Promise<void>;
  remove: (row: StudyChatListRow) => Promise<void>;
}

/**
 * The summary in the sheet. One that is being written goes on while the sheet is closed, and is shown
 * when it is opened again.
 */
export function usePatternReport(): PatternReport {
  const readApp = useReadApp();
  const { alert, confirm } = useDialog();
  const restore = (row: ReportRow) => patternOfChat(row, readApp());
  const report = useReport<Pattern>({
    key: PATTERN_SCENE,
    place: PATTERN_SCENE,
    source: desk.ai,
    onFailed: ({ error, isUnsent, title }) =>
      void alert(`${isUnsent ? '发起' : '生成'}失败：${friendlyAiError(error)}`, title),
    tell: (text) => void alert(text),
    restore,
  });
  // A summary that is complete is in the list, and the sheet may be about other persons now.
  useEffect(() => report.clear(), [report]);
  return {
    report,
    open: (chat) => report.open(chat, restore),
    async remove(chat) {
      const asked = `删除「${chat.title || '未命名'}」？\n\n总结只存在本机，删除后无法恢复。`;
      if (await confirm(asked, '删除总结')) await report.remove(chat);
    },
  };
}
