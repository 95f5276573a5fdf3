import type { BookChapter } from '@vondrel/bridge';
import { useLayoutEffect, useRef } from 'react';

interface TocProps {
  chapters: readonly BookChapter[];
  /** Counted from 0. */
  current: number;
  /** The chapter that the user read last time. */
  resumed: number | undefined;
  onPick: (chapter: number) => void;
}

/** The chapters beside the text. */
export function Toc({ chapters, current, resumed, onPick }: TocProps) {
  const list = useRef<HTMLOListElement>(null);
  useLayoutEffect(() => {
    list.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
  }, [current]);
  return (
    <nav className="br-toc" aria-label="目录">
      <header>
        <h2>目录</h2>
        {resumed !== undefined && (
          <span className="badge badge-brand" title="上次阅读位置">
            续读 · 第{resumed + 1}章
          </span>
        )}
      </header>
      <ol ref={list}>
        {chapters.map(({ no, title }, place) => (
          <li key={place}>
            <button
              type="button"
              aria-current={place === current ? 'true' : undefined}
              onClick={() => onPick(place)}
            >
              <small>第{no ?? place + 1}章</small>
              <span title={title}>{title}</span>
              {place === resumed && <small className="br-resumed">续读</small>}
            </button>
          </li>
        ))}
      </ol>
    </nav>
  );
}
