/*
 * Renders one message of a conversation: a question as plain text, an answer as Markdown with its
 * reasoning folded above it. While an answer streams without any content yet, a waiting line with
 * a running count of seconds takes its place. Errors, the notes about a truncated or unsaved
 * answer and the line of cases follow below, each only if there is something to tell. An estimate
 * of the text's height in lines is handed to the style sheet as `--lines`.
 */
import { type CSSProperties, memo, useEffect, useState } from 'react';
import { Markdown } from '../../answers/markdown/Markdown';
import { BulbIcon, ClockIcon, WarningIcon } from '../../ui/icons';
import { WithNames } from '../../ui/WithNames';
import { personsOf } from '../cases/sentChart';
import type { StudyBubble } from '../conversation/bubbles';

interface BubbleProps {
  bubble: StudyBubble;
  /** Names the cases that were sent with the question; empty if the line is left out. */
  casesText: string;
  /**
   * Also sets the letters per line for the height estimate: 27 if narrow, otherwise 55. A
   * paragraph of 60 letters, an empty line and one of 10 letters count as 2 + 0.4 + 1 = 3.4 lines,
   * or 4.4 if narrow.
   */
  isNarrow: boolean;
  /** The time of the question, if this answer is awaited. */
  since: number | null;
  /** The name of the user's own model, whose first word may take some time. */
  ownModel: string | null;
}

/** A message. Memoized, so that a growing answer doesn't render the others. */
export const Bubble = memo(function Bubble(props: BubbleProps) {
  const { bubble, casesText, isNarrow, ...waiting } = props;
  const { id, role, content, reasoning, err, streaming = false, truncated, unsaved } = bubble;
  const isUser = role === 'user';
  // A streaming answer needs the box even while it is empty, because the waiting line is shown
  // inside it. Once ended without content, the box is dropped together with any reasoning, and an
  // error can stand alone.
  const hasText = streaming || content.trim() !== '';
  return (
    <article
      className="study-msg"
      data-role={role}
      data-bubble={id}
      style={{ '--lines': linesOf(content, isNarrow ? 27 : 55) } as CSSProperties}
    >
      <span className="study-msg-role">{isUser ? '我' : 'AI'}</span>
      <div className="study-msg-box">
        {hasText && (
          <div className="study-msg-text">
            {reasoning && <Reasoning text={reasoning} isGrowing={streaming} />}
            {!isUser && content && <Markdown text={content} streaming={streaming} />}
            {isUser && <p className="study-msg-plain selectable">{content}</p>}
            {streaming && !content && <Waiting isNarrow={isNarrow} {...waiting} />}
          </div>
        )}
        {err && (
          <div className="study-msg-err">
            <Markdown text={err} />
          </div>
        )}
        {truncated && (
          <p className="study-msg-note">
            <WarningIcon /> 回答被「最大输出」截断：到「设置 → AI 通道 →
            编辑」把该模型的「最大输出」调大，或留空用厂商默认
          </p>
        )}
        {unsaved && (
          <p className="study-msg-note">
            <WarningIcon /> {UNSAVED[unsaved]}
          </p>
        )}
        {casesText && (
          <p className="study-msg-meta">
            <WithNames text={casesText} names={personsOf(bubble.charts ?? [])} />
          </p>
        )}
      </div>
    </article>
  );
});

/**
 * The keys must match the values of `unsaved` in a bubble, which picks its text here.
 */
const UNSAVED = {
  late: '库文件现在写不进去，等它可用后会自动存进这个会话',
  never: '这一条没有存进会话记录，离开本会话后就看不到了',
};

/** Roughly how many lines a text takes. The space between paragraphs is less than a line. */
const linesOf = (text: string, lettersOfLine: number): number =>
  text
    .split('\n')
    .reduce((sum, line) => sum + (line ? Math.ceil(line.length / lettersOfLine) : 0.4), 0);

/**
 * The browser keeps the open state of `details`, so growing text doesn't fold it again.
 */
function Reasoning({ text, isGrowing }: { text: string; isGrowing: boolean }) {
  return (
    <details className="study-reasoning">
      <summary>
        <BulbIcon /> 思考过程（{text.length} 字{isGrowing && '，进行中'}）
      </summary>
      <p className="selectable">{text}</p>
    </details>
  );
}

/**
 * In seconds. The hint also needs `ownModel` not to be null; an empty name still shows it, only
 * without the name.
 */
const SLOW_AFTER = 5;

function Waiting({ isNarrow, since, ownModel }: Omit<BubbleProps, 'bubble' | 'casesText'>) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  // Counts from the question, not from mounting, so a remounted bubble goes on with the right
  // number: 2600 ms after `since` shows 3. Without `since` the result is 0, and a `since` later
  // than the last tick can't make it negative.
  const seconds = Math.max(0, Math.round((now - (since ?? now)) / 1000));
  return (
    <p className="study-waiting" role="status">
      <ClockIcon /> 正在等待模型响应{seconds > 0 && `（已 ${seconds}s）`}…
      {ownModel !== null && seconds >= SLOW_AFTER && (
        <small>
          直连通道{ownModel && `（${ownModel}）`}首字较慢：带参考书/长上下文通常 5–20
          秒才出第一个字；失败会直接在这里显示原因
          {!isNarrow && '（也可在「帮助 → 导出诊断信息」里看错误记录）'}。
        </small>
      )}
    </p>
  );
}
