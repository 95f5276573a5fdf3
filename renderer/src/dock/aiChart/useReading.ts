import { errMsg, type StudyChatListRow } from '@vondrel/bridge';
import { type RefObject, useRef } from 'react';
import { useReadApp } from '../../app';
import { isSameRow } from '../../lib/otherArchive';
import { useWindowValue } from '../../lib/useWindowValue';
import { type CaseCtx, studyCaseSystem } from '../../study/cases/caseCtx';
import { type Reading, type ReadingMode, restoreSessionCases } from '../../study/report/reading';
import type { Report, ReportRow } from '../../study/report/report';
import { askedOf, useReport } from '../../study/report/useReport';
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
 * The keys of the reports of each tab. A saved person has the same ones when the tab is closed and
 * opened again. A tab keeps them when its person is saved.
 */
const KEYS = new Map<string, string>();

function keyOf(mode: ReadingMode, { plateId, currentCase }: Omit<Board, 'isOpen'>): string {
  const uid = currentCase?.uid;
  if (currentCase && !KEYS.has(plateId))
    KEYS.set(plateId, uid ? `${studyCaseSystem(currentCase)} ${uid}` : plateId);
  return `${mode} ${KEYS.get(plateId) ?? plateId}`;
}

/** The kind of report that was asked for last beside this board. */
export const latestMode = (board: Omit<Board, 'isOpen'>): ReadingMode =>
  askedOf(keyOf('synastry', board)) > askedOf(keyOf('chart', board)) ? 'synastry' : 'chart';

/**
 * One kind of report beside the board. Each tab has its own, which goes on while another tab or page
 * is shown. `onRunning` is called when the user comes back to one that is being written.
 */
export function useReading(
  { isOpen, plateId, currentCase }: Board,
  mode: ReadingMode,
  onRunning: () => void,
): ReadingFace {
  const readApp = useReadApp();
  const { alert, confirm } = useDialog();
  const textBox = useRef<HTMLElement>(null);
  const key = keyOf(mode, { plateId, currentCase });
  const [anchor, anchorTo] = useAnchor(key);
  const [partnerUid = '', setPartnerUid] = useWindowValue(PARTNERS, plateId);
  const restore = (row: ReportRow) => restoreSessionCases(row, readApp());
  const report = useReport<Reading>({
    key,
    place: `${mode} ${plateId}`,
    source: desk.fortune,
    onFailed({ error, isUnsent, isFurther, title }) {
      const unsent = `${isFurther ? '追问' : '发起'}失败：${errMsg(error)}`;
      void alert(isUnsent ? unsent : String(error) || 'AI 解析失败，请稍后重试', title);
    },
    tell: (text) => void alert(text),
    restore,
    onRunning,
  });

  usePlateFollowing({
    isPaused: !isOpen,
    plateId,
    currentCase,
    bound: anchor,
    intentBound: false,
    userUnbound: false,
    onNewSession() {
      anchorTo(null);
      const { left, about } = report.get();
      // Others can be opened from the list. This does nothing while a report is being written.
      if (left === 0 || !isSameClient(about?.parties[0], currentCase)) report.clear();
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
      await report.open(row, async (found) => (stored = await restore(found)));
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

const isSameClient = (a: CaseCtx | null | undefined, b: CaseCtx | null): boolean =>
  a?.uid && b?.uid ? a.uid === b.uid : a?.name === b?.name;
