/*
 * Runs the AI conversation in the dock panel and decides which case each question is about. The
 * case store holds at most one bound case, which comes from the intent or the board at first and
 * is then changed by the user's buttons, by usePlateFollowing or by a new conversation. A question
 * passes through `send`, which checks the login, binds the board if needed and hands everything to
 * panelQuestion. Three cases must be kept apart: `bound` for the next question, `spoken` for the
 * last one, and `board` for what is on screen.
 */
import type { NoteRefPayload } from '@vondrel/bridge';
import { useMemo, useRef, useState } from 'react';
import { type StudyIntent, useActions, useApp } from '../../app';
import { AiChannelBadge } from '../../study/ai/AiChannelBadge';
import type { AiModelChoice } from '../../study/ai/useAiModel';
import { composeTitle } from '../../export/plates/composeTitle';
import { type CaseCtx, caseHasChart, isSameCase } from '../../study/cases/caseCtx';
import { handedCase } from '../../study/cases/handedCase';
import { hasRecast, sentChartOf } from '../../study/cases/sentChart';
import { useConversation } from '../../study/conversation/useConversation';
import { MaterialsBar } from '../../study/materials/MaterialsBar';
import type { LocalMaterials } from '../../study/materials/useLocalMaterials';
import type { MaterialChoice } from '../../study/materials/useMaterialChoice';
import type { StudyCatalogue } from '../../study/materials/useStudyCatalogue';
import { Composer } from '../../study/view/Composer';
import { StudyExport } from '../../study/view/StudyExport';
import { Transcript, type TranscriptHandle } from '../../study/view/Transcript';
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

interface BoardConversationProps {
  /**
   * The component keeps its state while this is false; the board is then not followed.
   */
  isOpen: boolean;
  plateId: string;
  draftKey: string;
  currentCase: CaseCtx | null;
  /** What another component has passed to the panel. */
  intent: StudyIntent | null;
  onClose: () => void;
  catalogue: StudyCatalogue;
  materials: MaterialChoice;
  model: AiModelChoice;
  local: LocalMaterials;
}

/**
 * One shared array, so that components which get an empty list don't receive a new prop at each
 * render.
 */
const NO_CASES: readonly CaseCtx[] = [];

/**
 * The panel during one visit to a tab. It begins with a new conversation about the board, so that
 * nothing of one client appears beside another.
 */
export function BoardConversation(props: BoardConversationProps) {
  const { isOpen, plateId, currentCase, intent, onClose } = props;
  const { catalogue, materials, model, local } = props;
  // A case handed over by the intent comes before the board on screen. With neither, the
  // conversation begins without a case.
  const { conversation, cases } = useConversation({
    caseLimit: 1,
    compactsAfterStop: true,
    firstCase: handedCase(intent) ?? currentCase ?? undefined,
  });
  const { draft, turnTo, leaveDeleted, take } = useBegunChat(props, { conversation, cases });
  // True until the user starts a new conversation here. After that, questions no longer carry what
  // the intent brought.
  const [isHanded, setHanded] = useState(true);
  // Remembers that the user removed the case by hand. An empty case list alone doesn't tell this,
  // and without the flag the next first question would bind the board again.
  const [isUnbound, setUnbound] = useState(false);
  const [notes, setNotes] = useState<NoteRefPayload | null>(null);
  // Waits for `userReady`, so that a user whose account is still being loaded isn't asked to log
  // in.
  const isSignedOut = useApp((app) => app.userReady && !app.user);
  const { setShowLogin } = useActions();
  const transcript = useRef<TranscriptHandle>(null);
  const boundCases = useStoreValue(cases, (state) => state.cases);
  const [bound] = boundCases;
  // The case of the last question; the board may show another hour by now.
  const spoken = useStoreValue(cases, () => cases.spoken()[0]);
  // The board as it may be used for exporting the last answer: null if either case is missing, if
  // they are different cases, or if the chart was recast since.
  const onScreen = useMemo(() => {
    if (!spoken || !currentCase || !isSameCase(spoken, currentCase)) return null;
    // Other rules may have changed the board since that question.
    return hasRecast([sentChartOf(spoken)], [sentChartOf(currentCase)]) ? null : currentCase;
  }, [spoken, currentCase]);
  // While the panel is closed, it doesn't know the board and leaves the messages as they are.
  const [board, setBoard] = useState(currentCase);
  // Setting state during the render makes React repeat it before the children are rendered, so the
  // transcript never gets the outdated board. The comparison ends the repetition.
  if (isOpen && board !== currentCase) setBoard(currentCase);
  const shownCases = useMemo(() => (board ? [board] : NO_CASES), [board]);
  const others = useStoreValue(cases, cases.unseen);
  const isReferenced = useStoreValue(cases, (state) => state.isReferenced);
  // The intent no longer applies once the user has opened a stored chat.
  const isFirst = useStoreValue(conversation, ({ opened }) => opened === 0);
  // Becomes an empty object as soon as one condition fails, so panelQuestion needs no check for
  // null.
  const handed = (isHanded && isFirst && intent) || {};

  const bind = (studied: CaseCtx | null) => cases.change({ cases: studied ? [studied] : [] });

  // Runs after the open chat was deleted. The case goes, but `isUnbound` is cleared too, so the
  // next first question may bind the board on screen.
  const leaveCase = () => {
    leaveDeleted();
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
    // Binds only if there is no case and the user didn't remove it; a case that is already bound
    // is left alone.
    onNewSession() {
      // A board that could not be cast at first has no case until it is changed.
      if (!bound && !isUnbound) bind(currentCase);
    },
    onRebind: cases.follow,
  });

  // Goes back to the state of a first visit, except that the intent stays behind: the board is
  // bound again and referencing is switched on, even if the user had turned either off.
  function startNew(): void {
    turnTo(null);
    conversation.startNew();
    setUnbound(false);
    setHanded(false);
    cases.change({ cases: currentCase ? [currentCase] : [], isReferenced: true });
  }

  // Sends a question about the bound case. If the conversation is empty, nothing is bound and the
  // user didn't unbind, the board on screen is bound first.
  function send(text: string): void {
    // Without an account, only a model with `isByok` may be asked. Returning here leaves the case
    // unbound and doesn't call `take`.
    if (isSignedOut && !model.isByok) {
      setShowLogin('question');
      return;
    }
    // In a conversation that already has messages, a missing case stays missing: the board must
    // not slip into it halfway.
    const isNew = conversation.get().bubbles.length === 0;
    if (!bound && !isUnbound && isNew && currentCase) bind(currentCase);
    // Read from the store after `bind`, because `bound` still has the value of this render.
    // `studied` is undefined if there is no case.
    const [studied] = cases.ofToday();
    conversation.ask(
      panelQuestion({
        text,
        studied,
        currentCase,
        isReferenced,
        notes,
        handed,
        materials,
        isByok: model.isByok,
      }),
      take(),
    );
  }

  const title = useChatTitle(conversation);
  // Tells whether a choice may go on, and opens the login if not. For a signed-out user, books are
  // refused; skills are refused only if the list is loaded and empty: a length of 0 fails, while
  // undefined passes.
  const mayPick = (what: 'books' | 'skill') => {
    // The user's own skills need no account. They may not be loaded yet.
    const isOffered = !isSignedOut || (what === 'skill' && catalogue.customSkills?.length !== 0);
    if (!isOffered) setShowLogin(true);
    return isOffered;
  };
  // The transcript gets the board on screen, but the materials bar gets the bound case, and only
  // while it is referenced.
  return (
    <DockPanel
      isOpen={isOpen}
      title="AI 研习"
      heading={<HistoryButton conversation={conversation} onShow={turnTo} onEmptied={leaveCase} />}
      tools={
        <>
          <AiChannelBadge model={model} />
          <button
            type="button"
            className="btn-icon"
            title="新建会话（清空当前视图，历史保留）"
            aria-label="新建会话"
            onClick={() => {
              // Not awaited: the new conversation begins within the same click.
              void conversation.stop();
              startNew();
              materials.setBooks([]);
              if (materials.skill) materials.setSkillChoice(null);
            }}
          >
            ＋
          </button>
          <StudyExport
            conversation={conversation}
            transcript={transcript}
            cases={spoken ? [spoken] : NO_CASES}
            others={others}
            onScreen={onScreen}
            isHidden={currentCase?.isHidden}
            title={spoken ? composeTitle([!currentCase?.isHidden && spoken.name, '研习']) : title}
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
              // Without this flag, `send` and `onNewSession` would bind the board again.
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
        cases={shownCases}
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
}
