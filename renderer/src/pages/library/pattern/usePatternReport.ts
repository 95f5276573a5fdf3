import type { StudyChatListRow } from '@vondrel/bridge';
import { useState } from 'react';
import { useReadApp } from '../../../app';
import { friendlyAiError } from '../../../study/answer/friendlyAiError';
import { createReport, type Report } from '../../../study/report/report';
import { useKeptOnLeaving } from '../../../study/report/useKeptOnLeaving';
import { useDialog } from '../../../ui/DialogProvider';
import { type Pattern, patternOfChat } from './patternOrder';

interface PatternReport {
  report: Report<Pattern>;
  open: (row: StudyChatListRow) => Promise<void>;
  remove: (row: StudyChatListRow) => Promise<void>;
}

/**
 * The open summary. If the user closes the sheet early, the text that has arrived so far is stored.
 */
export function usePatternReport(): PatternReport {
  const readApp = useReadApp();
  const { alert, confirm } = useDialog();
  const [report] = useState(() =>
    createReport<Pattern>({
      onFailed: ({ error, isUnsent }) =>
        void alert(`${isUnsent ? '发起' : '生成'}失败：${friendlyAiError(error)}`),
      tell: (text) => void alert(text),
    }),
  );
  useKeptOnLeaving(report);
  return {
    report,
    open: (chat) => report.open(chat, (row) => patternOfChat(row, readApp())),
    async remove(chat) {
      const asked = `删除「${chat.title || '未命名'}」？\n\n总结只存在本机，删除后无法恢复。`;
      if (await confirm(asked, '删除总结')) await report.remove(chat);
    },
  };
}
