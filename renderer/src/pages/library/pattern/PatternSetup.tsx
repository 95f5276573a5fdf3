/*
 * Prepares a summary: it has the charts of the picked persons calculated, lists them along with
 * those left out, and takes an optional question. The start button turns cases, question and
 * ticked notes into an order through `patternOrder` and hands it to the report. While the report
 * is busy, a stop button takes its place. If `history` is given, it replaces the list, but the
 * footer with its buttons stays.
 */
import { type ReactNode, useState } from 'react';
import { useApp } from '../../../app';
import { keptPlateSettings } from '../../../charts/plateSettings';
import { firstClick } from '../../../lib/firstClick';
import { useMayAsk } from '../../../study/ai/useMayAsk';
import { useNoteRefConsent } from '../../../study/notes/useNoteRefConsent';
import type { Report } from '../../../study/report/report';
import { useJustEnded } from '../../../study/view/useJustEnded';
import { useStoreValue } from '../../../study/view/useStoreValue';
import { FailedState } from '../../../ui/EmptyState';
import { NoteIcon } from '../../../ui/icons';
import { TextArea } from '../../../ui/TextArea';
import { useLoading } from '../../../ui/useLoading';
import { buildPanPatternCases, caseLabel, PATTERN_LIMIT, type PatternCases } from './patternCases';
import { countNotes, type Pattern, patternOrder } from './patternOrder';
import '../../../study/view/pills.css';

interface PatternSetupProps {
  /**
   * In the order of picking, which decides the numbers in the list and who falls beyond
   * `PATTERN_LIMIT`.
   */
  uids: readonly string[];
  report: Report<Pattern>;
  /** The stored summaries, if the user opened them. They replace the list of charts. */
  history: ReactNode;
}

/**
 * Used until the charts are there. Its empty `cases` keep the start button disabled, so nothing
 * can be sent before they are calculated.
 */
const NOBODY: PatternCases = { cases: [], notes: [], skipped: [] };

/** The list of charts to compare, and the field for a question about them. */
export function PatternSetup({ uids, report, history }: PatternSetupProps) {
  // `arranged` is undefined both while loading and after a first failure, so the list checks
  // `error` too before it says that it is calculating.
  const { value: arranged, error, reload } = usePatternCases(uids);
  const { cases, notes, skipped } = arranged ?? NOBODY;
  // Kept as typed, since `patternOrder` trims it and leaves out a blank one.
  const [question, setQuestion] = useState('');
  // Off at first, even after an earlier consent: notes leave this computer only if the user ticks
  // them.
  const [hasNotes, setNotes] = useState(false);
  // Asked when the notes are turned on, not when they are turned off. Its answer becomes the new
  // state, so a refusal leaves the notes off.
  const askConsent = useNoteRefConsent();
  const mayAsk = useMayAsk();
  const isBusy = useStoreValue(report, (state) => state.isBusy);
  // If a summary ends by itself just as the user clicks to stop it, that click could land on the
  // start button, which has taken the same place. The start button asks this before it acts.
  const isForStop = useJustEnded(isBusy);
  // Counts single notes, while `notes.length` counts the charts that have any: two charts with 3
  // and 1 notes give 4 and 2. At 0 the whole notes section is hidden.
  const count = countNotes(notes);
  // The order is built inside the callback, so nothing is put together unless `mayAsk` lets the
  // request go ahead. Without the tick, an empty list goes out in place of the notes.
  const start = () =>
    mayAsk(() => report.start(patternOrder(cases, question, hasNotes ? notes : [])));

  return (
    <>
      {history || (
        <div className="pattern-list selectable">
          <h3>参与总结的盘（{cases.length}）</h3>
          {count > 0 && (
            <p className="hint">
              其中 {notes.length} 张含批注，共 {count} 条
            </p>
          )}
          {error && <FailedState text={`排盘失败：${error}`} onRetry={reload} />}
          {!arranged && !error && <p className="hint">正在排盘…</p>}
          {arranged && cases.length === 0 && (
            <p className="hint">没有可用于排盘的档案（缺完整生辰的档案无法参与）。</p>
          )}
          {skipped.length > 0 && (
            <p className="pattern-skipped">
              未纳入 {skipped.length} 张：
              {skippedText(skipped)}
            </p>
          )}
          <ol>
            {cases.map((each, place) => (
              <li key={each.uid}>
                {caseLabel(each, place)} <span className="badge">紫微</span>
              </li>
            ))}
          </ol>
        </div>
      )}
      <footer className="pattern-foot">
        {count > 0 && (
          <div className="pattern-notes">
            <button
              type="button"
              className="study-ref-pill"
              aria-pressed={hasNotes}
              title={
                hasNotes
                  ? `本次会把 ${notes.length} 张盘的 ${count} 条批注一起送给模型（再点取消）`
                  : '把所选盘的批注一起送给模型，让它结合你的记录找规律'
              }
              onClick={async () => setNotes(!hasNotes && (await askConsent()))}
            >
              <NoteIcon /> 参考批注：{hasNotes ? '●' : '○'}
              <b>{count}</b>
            </button>
            <span className="hint">
              批注里，这些人的姓名换成代号，联系方式打码，其他人的名字不变；不勾选则不出本机。
            </span>
          </div>
        )}
        <label>
          <span className="hint">想特别关注什么（可选）</span>
          <TextArea
            className="field"
            rows={2}
            placeholder="例如：这批盘在事业与财运上的共同倾向？"
            value={question}
            onChange={({ target }) => setQuestion(target.value)}
          />
        </label>
        {/* The keys keep the buttons apart. A reused one would keep the focus, and the next
            Enter would stop the summary. */}
        {isBusy ? (
          <button
            key="stop"
            type="button"
            className="btn"
            onClick={(event) => firstClick(event, report.stop)}
          >
            停止生成
          </button>
        ) : (
          <button
            key="start"
            type="button"
            className="btn btn-primary"
            disabled={cases.length === 0}
            onClick={(event) => {
              // A click that was meant for the stop button is dropped here, or it would start
              // another summary at once.
              if (!isForStop(event)) firstClick(event, start);
            }}
          >
            开始总结（{cases.length} 张）
          </button>
        )}
      </footer>
    </>
  );
}

/** 甲、乙（超过单次上限 20 张）；丙（档案不存在） */
function skippedText(skipped: PatternCases['skipped']): string {
  // A set keeps the order of first appearance, so people beyond the limit, who are recorded first,
  // are also named first.
  const reasons = [...new Set(skipped.map(({ reason }) => reason))];
  return reasons
    .map((wanted) => {
      // Gathers the names even if reasons alternate: 甲 (x), 乙 (y), 丙 (x) becomes 甲、丙（x）；乙（y）.
      const names = skipped.filter(({ reason }) => reason === wanted).map(({ name }) => name);
      return `${names.join('、')}（${wanted}）`;
    })
    .join('；');
}

/** The charts of the persons as they are stored now. */
function usePatternCases(uids: readonly string[]) {
  // This and the map below are dependencies of the loading, because the charts are calculated from
  // both.
  const settings = useApp((app) => keptPlateSettings(app.settings));
  const miaoWangMap = useApp((app) => app.miaoWangMap);
  return useLoading(
    () => buildPanPatternCases(uids, PATTERN_LIMIT, { settings, miaoWangMap }),
    [uids, settings, miaoWangMap],
    { subjects: ['persons', 'notes'], keepsOld: true },
  );
}
