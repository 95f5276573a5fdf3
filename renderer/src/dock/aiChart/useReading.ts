import { errMsg, type StudyChatListRow } from '@vondrel/bridge';
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useReadApp } from '../../app';
import { isSameRow } from '../../lib/otherArchive';
import { useWindowValue } from '../../lib/useWindowValue';
import type { CaseCtx } from '../../study/cases/caseCtx';
import {
  type Reading,
  type ReadingMode,
  restoreSessionCases,
  SCENE,
} from '../../study/report/reading';
import { createReport, type Report } from '../../study/report/report';
import { useKeptOnLeaving } from '../../study/report/useKeptOnLeaving';
import { useStoreValue } from '../../study/view/useStoreValue';
import { useDialog } from '../../ui/DialogProvider';
import { usePlateFollowing } from '../study/usePlateFollowing';
import { useAnchor } from './useAnchor';

export interface ReadingFace {
  report: Report<Reading>;
  /** The element that shows the text of the report. */
  textBox: RefObject<HTMLElement | null>;
  /** 甲方 of a reopened report, used instead of the case on the board. */
  anchor: CaseCtx | null;
  releaseAnchor: () => void;
  partnerUid: string;
  setPartnerUid: (uid: string) => void;
  openSession: (row: StudyChatListRow) => Promise<void>;
  deleteSession: (row: StudyChatListRow) => Promise<void>;
}

/**
 * The uid of 乙方 in each tab, so that the next client isn't compared with the previous one's partner.
 */
const PARTNERS = new Map<string, string>();

interface Board {
  isOpen: boolean;
  plateId: string;
  currentCase: CaseCtx | null;
}

/**
 * Holds one kind of report while the panel exists. If the page crashed while a report was being
 * written, the report continues here and `onFollowed` is called.
 */
export function useReading(
  { isOpen, plateId, currentCase }: Board,
  mode: ReadingMode,
  onFollowed: () => void,
): ReadingFace {
  const readApp = useReadApp();
  const { alert, confirm } = useDialog();
  const textBox = useRef<HTMLElement>(null);
  const [anchor, anchorTo] = useAnchor();
  const [partnerUid = '', setPartnerUid] = useWindowValue(PARTNERS, plateId);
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
  const follow = useEffectEvent(async () => {
    const isThere = await report.follow(SCENE[mode], (row) => restoreSessionCases(row, readApp()));
    if (isThere) onFollowed();
  });
  useEffect(() => void follow(), []);

  usePlateFollowing({
    isPaused: !isOpen || isBusy,
    plateId,
    currentCase,
    bound: anchor,
    intentBound: false,
    userUnbound: false,
    onNewSession(isFirst) {
      if (isFirst) return;
      anchorTo(null);
      report.clear();
    },
    onRebind: () => anchorTo(null),
  });

  return {
    report,
    textBox,
    anchor,
    releaseAnchor: () => anchorTo(null),
    partnerUid,
    setPartnerUid,
    async openSession(row) {
      let stored: Reading | undefined;
      await report.open(
        row,
        async (found) => (stored = await restoreSessionCases(found, readApp())),
      );
      // Another report was opened meanwhile.
      if (!stored || report.get().about !== stored) return;
      anchorTo(stored.parties[0]);
      textBox.current?.closest('.ai-chart-scroll')?.scrollTo(0, 0);
      const partner = stored.parties[1]?.uid;
      if (partner) setPartnerUid(partner);
    },
    async deleteSession(row) {
      const asked = `删除报告「${row.title || '未命名'}」？\n\n报告只存在本机，删除后无法恢复。`;
      if (!(await confirm(asked, '删除报告'))) return;
      const wasOpen = isSameRow(row, report.get().chat);
      await report.remove(row);
      if (wasOpen && !report.get().chat) anchorTo(null);
    },
  };
}
