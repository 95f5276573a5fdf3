import type { NoteRefPayload } from '@vondrel/bridge';
import { memo, useRef, useState } from 'react';
import { type StudyIntent, useActions, useApp } from '../../app';
import { AiChannelBadge } from '../../study/ai/AiChannelBadge';
import { useAiModel } from '../../study/ai/useAiModel';
import { type CaseCtx, caseHasChart, isSameCase } from '../../study/cases/caseCtx';
import { handedCase } from '../../study/cases/handedCase';
import { useConversation } from '../../study/conversation/useConversation';
import { MaterialsBar } from '../../study/materials/MaterialsBar';
import { useLocalMaterials } from '../../study/materials/useLocalMaterials';
import { useMaterialChoice } from '../../study/materials/useMaterialChoice';
import { useStudyCatalogue } from '../../study/materials/useStudyCatalogue';
import { Composer } from '../../study/view/Composer';
import { StudyExport } from '../../study/view/StudyExport';
import { Transcript, type TranscriptHandle } from '../../study/view/Transcript';
import { keptQuestion, takeQuestion, useKeptDraft } from '../../study/view/useKeptDraft';
import { useStoreValue } from '../../study/view/useStoreValue';
import { DockPanel } from '../DockPanel';
import { BoundCaseRow } from './BoundCaseRow';
import { EmptyPanel } from './EmptyPanel';
import { HistoryButton, useChatTitle } from './HistoryButton';
import { panelQuestion } from './panelQuestion';
import { headingOf, placeholderOf } from './panelTexts';
import { useBegunChat } from './useBegunChat';
import { usePlateFollowing } from './usePlateFollowing';
import './studyPanel.css';

interface StudyPanelProps {
  isOpen: boolean;
  /**
   * Identifies the tab beside the panel and the visit to it. `currentCase` is the case on its
   * board.
   */
  plateId: string;
  /** The key under which an unsent question is kept. */
  draftKey: string;
  currentCase: CaseCtx | null;
  /** The intent with which the panel was opened. */
  intent: StudyIntent | null;
  onClose: () => void;
}

const NO_CASES: readonly CaseCtx[] = [];

/**
 * AI 研习 beside a board. Memoized, so that a closed panel doesn't render when the board changes.
 */
export const StudyPanel = memo(function StudyPanel(props: StudyPanelProps) {
  const { isOpen, plateId, draftKey, currentCase, intent, onClose } = props;
  const { conversation, cases } = useConversation({
    caseLimit: 1,
    compactsAfterStop: true,
    firstCase: handedCase(intent),
  });
  const draft = useKeptDraft(draftKey, intent?.question);
  const [isHanded, setHanded] = useState(true);
  const [isUnbound, setUnbound] = useState(false);
  const [notes, setNotes] = useState<NoteRefPayload | null>(null);
  const isSignedOut = useApp((app) => app.userReady && !app.user);
  const { setShowLogin } = useActions();
  const catalogue = useStudyCatalogue();
  const materials = useMaterialChoice(draftKey, catalogue);
  const model = useAiModel();
  const local = useLocalMaterials(model.isByok);
  const transcript = useRef<TranscriptHandle>(null);
  const boundCases = useStoreValue(cases, (state) => state.cases);
  const [bound] = boundCases;
  // The case of the last question; the board may show another hour by now.
  const spoken = useStoreValue(cases, () => cases.spoken()[0]);
  const isReferenced = useStoreValue(cases, (state) => state.isReferenced);
  // The intent no longer applies once the user has opened a stored chat.
  const isFirst = useStoreValue(conversation, ({ opened }) => opened === 0);
  const handed = (isHanded && isFirst && intent) || {};

  const bind = (studied: CaseCtx | null) => cases.change({ cases: studied ? [studied] : [] });

  /** With `isFirst`, the panel has just opened and keeps its intent. */
  function newConversation(isFirst: boolean): void {
    conversation.startNew();
    setUnbound(false);
    cases.change({ cases: currentCase ? [currentCase] : [], isReferenced: true });
    if (isFirst) return;
    setHanded(false);
    draft.set({ text: keptQuestion(draftKey) });
  }

  const leaveCase = () => {
    setUnbound(false);
    bind(null);
  };
  usePlateFollowing({
    isPaused: !isOpen,
    plateId,
    currentCase,
    bound: bound ?? null,
    intentBound: intent?.chartCtx !== undefined,
    userUnbound: isUnbound,
    onNewSession(isFirst) {
      newConversation(isFirst);
      if (!isFirst || !intent) openBegun();
    },
    onRebind: cases.follow,
  });
  const openBegun = useBegunChat(props, conversation, draft);

  function send(text: string): void {
    if (isSignedOut && !model.isByok) {
      setShowLogin(true);
      return;
    }
    const isNew = conversation.get().bubbles.length === 0;
    if (!bound && !isUnbound && isNew && currentCase) bind(currentCase);
    const [studied] = cases.ofToday();
    conversation.ask(
      panelQuestion({ text, studied, isReferenced, notes, handed, materials }),
      takeQuestion(draft, draftKey),
    );
  }

  const title = useChatTitle(conversation);
  const mayPick = (what: 'books' | 'skill') => {
    // The user's own skills need no account. They may not be loaded yet.
    const isOffered = !isSignedOut || (what === 'skill' && catalogue.customSkills?.length !== 0);
    if (!isOffered) setShowLogin(true);
    return isOffered;
  };
  return (
    <DockPanel
      isOpen={isOpen}
      title="AI 研习"
      heading={<HistoryButton conversation={conversation} onEmptied={leaveCase} />}
      tools={
        <>
          <AiChannelBadge model={model} />
          <button
            type="button"
            className="btn-icon"
            title="新建会话（清空当前视图，历史保留）"
            aria-label="新建会话"
            onClick={() => {
              draft.set({ text: '' });
              void conversation.stop();
              newConversation(false);
              materials.setBooks([]);
              if (materials.skill) materials.setSkillChoice(null);
            }}
          >
            ＋
          </button>
          <StudyExport
            conversation={conversation}
            transcript={transcript}
            studied={spoken}
            isOnScreen={isSameCase(spoken, currentCase)}
            title={spoken ? `${spoken.name} · 研习` : title}
            heading={headingOf(spoken)}
          />
        </>
      }
      closeLabel="收起 AI 研习面板（回到右侧图标条；在 设置 → 入口 关掉「显示研习入口」则整体消失）"
      onClose={onClose}
      footer={
        <div className="study-panel-foot">
          <BoundCaseRow
            cases={cases}
            currentCase={currentCase}
            onBind={() => {
              setUnbound(false);
              bind(currentCase);
            }}
            onUnbind={() => {
              setUnbound(true);
              bind(null);
            }}
            onNotes={setNotes}
          />
          <MaterialsBar
            catalogue={catalogue}
            choice={materials}
            local={local}
            isByok={model.isByok}
            cases={isReferenced ? boundCases : NO_CASES}
            isNarrow
            mayPick={mayPick}
          />
          <Composer
            draft={draft}
            conversation={conversation}
            placeholder={placeholderOf(bound, currentCase, isReferenced)}
            maxLines={6}
            autoFocus={intent?.question !== undefined}
            onSend={send}
          />
        </div>
      }
    >
      <Transcript
        ref={transcript}
        conversation={conversation}
        model={model}
        isNarrow
        empty={
          <EmptyPanel
            bound={bound}
            currentCase={currentCase}
            isReferenced={isReferenced && caseHasChart(bound)}
            catalogue={catalogue}
          />
        }
      />
    </DockPanel>
  );
});
