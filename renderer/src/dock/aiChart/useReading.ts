import { errMsg, type StudyChatListRow } from '@vondrel/bridge';
import { type RefObject, useRef, useState } from 'react';
import { useReadApp } from '../../app';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { type Reading, restoreSessionCases, type StoredReading } from '../../study/report/reading';
import { createReport, type Report } from '../../study/report/report';
import { useKeptOnLeaving } from '../../study/report/useKeptOnLeaving';
import { useStoreValue } from '../../study/view/useStoreValue';
import { useDialog } from '../../ui/DialogProvider';
import { usePlateFollowing } from '../study/usePlateFollowing';

export interface ReadingFace {
  report: Report<Reading>;
  /** Where its text stands on the page. */
  textBox: RefObject<HTMLElement | null>;
  /** 甲方 of a reopened report, in place of the board. */
  anchor: CaseCtx | null;
  releaseAnchor: () => void;
  partnerUid: string;
  setPartnerUid: (uid: string) => void;
  openSession: (chatId: number) => Promise<void>;
  deleteSession: (row: StudyChatListRow) => Promise<void>;
}

interface Board {
  isOpen: boolean;
  plateId: string;
  currentCase: CaseCtx | null;
}

/** One kind of report for as long as the panel is there, with whom it is about. */
export function useReading({ isOpen, plateId, currentCase }: Board): ReadingFace {
  const readApp = useReadApp();
  const { alert, confirm } = useDialog();
  const textBox = useRef<HTMLElement>(null);
  const [anchor, setAnchor] = useState<CaseCtx | null>(null);
  const [partnerUid, setPartnerUid] = useState('');
  const [report] = useState(() =>
    createReport<Reading>({
      onFailed({ error, isUnsent, isFurther }) {
        if (isUnsent) void alert(`${isFurther ? '追问' : '发起'}失败：${errMsg(error)}`);
        else void alert(String(error) || 'AI 解析失败，请稍后重试');
      },
      tell: (text) => void alert(text),
    }),
  );
  const isBusy = useStoreValue(report, (state) => state.isBusy);
  useKeptOnLeaving(report);

  usePlateFollowing({
    isPaused: !isOpen || isBusy,
    plateId,
    currentCase,
    intentBound: false,
    userUnbound: false,
    onNewSession(isFirst) {
      if (isFirst) return;
      setAnchor(null);
      report.clear();
    },
    onRebind: () => setAnchor(null),
  });

  return {
    report,
    textBox,
    anchor,
    releaseAnchor: () => setAnchor(null),
    partnerUid,
    setPartnerUid,
    async openSession(chatId) {
      let stored: StoredReading | undefined;
      await report.open(
        chatId,
        async (row) => (stored = await restoreSessionCases(row, readApp())),
      );
      // Another one was opened meanwhile.
      if (!stored || report.get().about !== stored) return;
      setAnchor(stored.anchor);
      textBox.current?.closest('.ai-chart-scroll')?.scrollTo(0, 0);
      const partner = stored.parties[1]?.uid;
      if (partner) setPartnerUid(partner);
    },
    async deleteSession({ id, title }) {
      const asked = `删除报告「${title || '未命名'}」？\n\n报告只存在本机，删除后无法恢复。`;
      if (!(await confirm(asked, '删除报告'))) return;
      const wasOpen = report.get().chatId === id;
      await report.remove(id);
      if (wasOpen && report.get().chatId === null) setAnchor(null);
    },
  };
}
