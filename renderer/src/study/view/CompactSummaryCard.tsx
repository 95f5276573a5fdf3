/*
 * Renders a foldable card for a conversation summary, closed at first, with a button that asks the
 * caller for a new one. The card holds only its open state; the summary and the progress come from
 * the props, so a new summary appears in place without folding the card.
 */
import type { ChatSummary } from '@vondrel/bridge';
import { useState } from 'react';
import { localTime } from '../../lib/localTime';
import { ChevronDown, ChevronRight } from '../../ui/icons';

interface CompactSummaryCardProps {
  summary: ChatSummary;
  coveredCount: number;
  /**
   * Blocks a second request while a summary is being made.
   */
  busy: boolean;
  onRecompact: () => void;
}

/** Shows the summary that is sent instead of the older messages. */
export function CompactSummaryCard(props: CompactSummaryCardProps) {
  const { summary, coveredCount, busy, onRecompact } = props;
  const [isOpen, setOpen] = useState(false);
  const { text, time, version, tokens } = summary;
  // A missing time or a version of 0 leaves a falsy entry, which is filtered out before joining,
  // so no stray separator appears.
  const meta = [
    time && `生成于 ${localTime(time)}`,
    version > 0 && `第 ${version} 版`,
    `约 ${tokens} tokens`,
  ];
  return (
    <section className="study-summary">
      <header>
        <button type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {isOpen ? <ChevronDown /> : <ChevronRight />} 早期对话已压缩为摘要
          {coveredCount > 0 && `（覆盖前 ${coveredCount} 条）`}
        </button>
        <button
          type="button"
          className="link"
          title="按当前历史重新生成摘要（原文不受影响）"
          disabled={busy}
          onClick={onRecompact}
        >
          {busy ? '整理中…' : '重新压缩'}
        </button>
      </header>
      {isOpen && (
        <>
          <p className="selectable">{text}</p>
          <p className="hint">{meta.filter(Boolean).join(' · ')}</p>
        </>
      )}
    </section>
  );
}
