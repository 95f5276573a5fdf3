import { useLayoutEffect, useRef } from 'react';
import type { EntryPack, StudyFacts, ThickBlock } from '../../../charts/studyFacts';
import { CloseIcon, NoteIcon, SparkIcon } from '../../../ui/icons';
import { useEscape } from '../../../ui/useEscape';
import { placeFloat } from './placeFloat';
import './StudyFloat.css';

interface StudyFloatProps {
  /** The position of the pointer in the window. */
  x: number;
  y: number;
  facts: StudyFacts;
  onClose: () => void;
  onHoverEnter: () => void;
  onHoverLeave: () => void;
  onSaveNote: (facts: StudyFacts) => void;
  /** Undefined if the study panel is turned off. */
  onStudy?: (facts: StudyFacts) => void;
  /** Opens the page where the user can download a missing entry pack. */
  onOpenPack?: (pack: EntryPack) => void;
}

/** A pop-up beside the pointer that explains the element under it. */
export function StudyFloat({ x, y, facts, onClose, ...on }: StudyFloatProps) {
  const panel = useRef<HTMLElement>(null);

  useLayoutEffect(() => {
    if (!panel.current) return;
    const { offsetWidth: width, offsetHeight: height, style } = panel.current;
    const view = { width: window.innerWidth, height: window.innerHeight };
    const { left, top } = placeFloat({ x, y }, { width, height }, view);
    style.left = `${left}px`;
    style.top = `${top}px`;
  }, [x, y, facts]);

  useEscape(onClose);

  const { title, subtitle, factLines, brief, briefIntro, keywords, thick } = facts;
  return (
    <aside
      ref={panel}
      className="pop study-float"
      aria-label={`研习：${title}`}
      onPointerEnter={on.onHoverEnter}
      onPointerLeave={on.onHoverLeave}
    >
      <header>
        <h2>
          {title} {subtitle && <small>{subtitle}</small>}
        </h2>
        <button
          type="button"
          className="btn-icon"
          title="关闭（Esc）"
          aria-label="关闭"
          onClick={onClose}
        >
          <CloseIcon />
        </button>
      </header>
      {/* The key resets the scroll position for another element. */}
      <div className="study-float-body selectable" key={facts.cacheKey}>
        <h3>【事实】盘面数据</h3>
        {factLines.map((line, i) => (
          <p key={i}>{line}</p>
        ))}
        <h3>
          【简要解读】 <small>本地规则</small>
        </h3>
        {briefIntro && <p className="hint">{briefIntro}</p>}
        <p>{brief}</p>
        {keywords.length > 0 && (
          <ul className="study-float-words">
            {keywords.slice(0, 10).map((word) => (
              <li key={word} className="badge">
                {word}
              </li>
            ))}
          </ul>
        )}
        {thick && <Excerpts {...thick} onOpenPack={on.onOpenPack} />}
      </div>
      <footer>
        {on.onStudy ? (
          <button
            type="button"
            className="btn btn-primary"
            title="打开盘面右侧 AI 研习面板（AI 解读）：自动带入当前命盘并结合盘面解读当前宫/星/单元（不离开盘面页）"
            onClick={() => on.onStudy?.(facts)}
          >
            <SparkIcon /> AI 解读
          </button>
        ) : (
          <span className="hint" title="「AI 研习」入口已在设置里关闭">
            AI 研习入口已在「设置 → 入口」关闭
          </span>
        )}
        <button type="button" className="btn" onClick={() => on.onSaveNote(facts)}>
          <NoteIcon /> 存笔记
        </button>
      </footer>
    </aside>
  );
}

function Excerpts({
  entries,
  pending,
  onOpenPack,
}: ThickBlock & Pick<StudyFloatProps, 'onOpenPack'>) {
  const [missing] = pending;
  return (
    <section className="study-float-packs">
      {entries.length > 0 && (
        <h3>
          【词条包精要】 <small>离线可读</small>
        </h3>
      )}
      {entries.map(({ book, source, topic, text }, i) => (
        <article key={i}>
          <h4>
            《{book}》{source && ` · ${source}`} —— {topic}
          </h4>
          <p>{text}</p>
        </article>
      ))}
      {missing && (
        <p className="hint">
          词条包未下载到本机（{pending.map(({ name }) => name).join('、')}），下载后可离线看精要。{' '}
          {onOpenPack && (
            <button type="button" className="link" onClick={() => onOpenPack(missing)}>
              去下载
            </button>
          )}
        </p>
      )}
    </section>
  );
}
