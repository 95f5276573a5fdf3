import { memo, type ReactNode, type Ref, useImperativeHandle, useMemo } from 'react';
import { collectChartHtml } from '../../answers/html/collectChartHtml';
import { WarningIcon } from '../../ui/icons';
import type { AiModelChoice } from '../ai/useAiModel';
import { type CaseCtx, caseHasChart } from '../cases/caseCtx';
import { isOn, namesIn, sentChartOf, shownChartsOf } from '../cases/sentChart';
import { coveredMsgs } from '../compaction/window';
import { isFinished, type StudyBubble } from '../conversation/bubbles';
import type { Conversation } from '../conversation/conversation';
import { SelectionTip } from '../selection/SelectionTip';
import { useSelectionTip } from '../selection/useSelectionTip';
import { Bubble } from './Bubble';
import { CompactSummaryCard } from './CompactSummaryCard';
import { useFollowEnd } from './useFollowEnd';
import { LATEST, useIsWhole } from './useIsWhole';
import { useStoreValue } from './useStoreValue';
import './transcript.css';

export interface TranscriptHandle {
  /** Returns the charts in the finished answers among these messages, in order. */
  collectChartHtml: (bubbles: readonly StudyBubble[]) => (string | null)[];
}

interface TranscriptProps {
  conversation: Conversation;
  /** The cases that the user sees beside the messages, as their boards are now. */
  cases: readonly CaseCtx[];
  model: Pick<AiModelChoice, 'isByok' | 'label'>;
  /** Shown below the messages until the service sends its own disclaimer. */
  note?: string;
  /** Set beside a board: the messages are narrow, and name their cases only if the board differs. */
  isNarrow?: boolean;
  /** Shown before the first question. */
  empty: ReactNode;
  ref?: Ref<TranscriptHandle>;
}

export const Transcript = memo(function Transcript(props: TranscriptProps) {
  const { conversation, cases, model, note, isNarrow = false, empty, ref } = props;
  const bubbles = useStoreValue(conversation, (state) => state.bubbles);
  const since = useStoreValue(conversation, (state) => state.busySince);
  const disclaimer = useStoreValue(conversation, (state) => state.disclaimer) || note;
  const { tip, onMouseUp, clear } = useSelectionTip();
  const isWhole = useIsWhole(conversation);
  // A question in another window leaves the user where they are reading.
  const askedId = useStoreValue(conversation, (state) => state.askedId ?? state.bubbles[0]?.id);
  const box = useFollowEnd<HTMLDivElement>(askedId);
  useImperativeHandle(ref, () => ({
    collectChartHtml: (shown) =>
      collectChartHtml(
        ...shown
          .filter(isFinished)
          .map(({ id }) => box.current?.querySelector(`[data-bubble="${id}"]`) ?? null),
      ),
  }));
  const isReport = useStoreValue(conversation, ({ report }) => report !== null);
  const boards = useMemo(() => cases.filter(caseHasChart).map(sentChartOf), [cases]);
  const nameOf = namesIn(bubbles, boards);
  const charts = shownChartsOf(bubbles);
  // A report on two persons is at home beside the board of either.
  const isAtHome =
    (isReport || charts.length < 2) &&
    boards.some((board) => charts.some((chart) => isOn(board, chart)));
  const showsCases = !isNarrow || (charts.length > 0 && !isAtHome);
  return (
    <>
      <div
        ref={box}
        className={isNarrow ? 'study-transcript study-narrow' : 'study-transcript'}
        role="log"
        aria-label="对话"
        onMouseUp={onMouseUp}
      >
        <div className="study-messages">
          <Summary conversation={conversation} bubbles={bubbles} />
          {bubbles.length === 0 && empty}
          {(isWhole ? bubbles : bubbles.slice(-LATEST)).map((bubble) => (
            <Bubble
              key={bubble.id}
              bubble={bubble}
              casesText={showsCases ? casesText(bubble, nameOf) : ''}
              isNarrow={isNarrow}
              since={bubble.streaming ? since : null}
              ownModel={bubble.streaming && model.isByok ? model.label : null}
            />
          ))}
          {disclaimer && !isNarrow && (
            <p className="study-disclaimer">
              <WarningIcon /> {disclaimer}
            </p>
          )}
        </div>
      </div>
      <SelectionTip tip={tip} onClear={clear} />
    </>
  );
});

function casesText(
  { refChart, charts = [] }: StudyBubble,
  nameOf: ReturnType<typeof namesIn>,
): string {
  if (!refChart) return '未引用案例';
  const names = charts.map(nameOf);
  if (names.length > 1) return `已引用 ${names.length} 个案例（${names.join('、')}）`;
  return names[0] ? `已引用案例：${names[0]}` : '已引用案例（未绑定）';
}

function Summary({
  conversation,
  bubbles,
}: {
  conversation: Conversation;
  bubbles: readonly StudyBubble[];
}) {
  const summary = useStoreValue(conversation, (state) => state.summary);
  const busy = useStoreValue(
    conversation,
    ({ chat, compacting }) => compacting !== null && compacting === chat?.id,
  );
  return (
    summary && (
      <CompactSummaryCard
        summary={summary}
        coveredCount={coveredMsgs(bubbles, summary).length}
        busy={busy}
        onRecompact={() => void conversation.recompact()}
      />
    )
  );
}
