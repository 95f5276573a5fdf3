import {
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { firstClick } from '../lib/firstClick';
import './VirtualList.css';

interface VirtualListProps {
  label: string;
  /** The number of rows, at least 1. */
  count: number;
  /** The height of all rows, in pixels at the standard font size. */
  rowHeight: number;
  renderRow: (index: number) => ReactNode;
  keyOf: (index: number) => string;
  /**
   * The row whose content is shown beside the list, or -1. If set, the arrow keys open rows at
   * once; otherwise they only move the mark.
   */
  selected?: number;
  /** Called on a click, or on Enter for the marked row. */
  onOpen: (index: number, at: ListPoint) => void;
  /** Called on a right click, or on the context menu key. */
  onMenu?: (index: number, at: ListPoint) => void;
}

/** A position in the window. Mouse events have these fields. */
export interface ListPoint {
  clientX: number;
  clientY: number;
}

/** Number of rows that are rendered above and below the view, for quick scrolling. */
const MARGIN = 12;

/** A list that renders only the rows in view. The arrow keys move a mark through all rows. */
export function VirtualList(props: VirtualListProps) {
  const { label, count, rowHeight, renderRow, keyOf, selected, onOpen, onMenu } = props;
  const frame = useRef<HTMLDivElement>(null);
  const rows = useRef<HTMLDivElement>(null);
  const [view, setView] = useState({ first: 0, end: 2 * MARGIN });
  const [ownMark, setOwnMark] = useState(-1);
  const marked = selected ?? ownMark;

  const pixels = useCallback(() => (rows.current?.offsetHeight ?? 0) / count, [count]);
  const look = useCallback(() => {
    const element = frame.current;
    const height = pixels();
    if (!element || !height) return;
    const first = Math.max(0, Math.floor(element.scrollTop / height) - MARGIN);
    const end = Math.ceil((element.scrollTop + element.clientHeight) / height) + MARGIN;
    setView((now) => (now.first === first && now.end === end ? now : { first, end }));
  }, [pixels]);
  useLayoutEffect(() => {
    const watch = new ResizeObserver(look);
    if (frame.current) watch.observe(frame.current);
    look();
    return () => watch.disconnect();
  }, [look]);

  const mark = (index: number) => {
    const element = frame.current;
    if (!element) return;
    const next = Math.min(Math.max(index, 0), count - 1);
    const top = next * pixels();
    const lowest = top + pixels() - element.clientHeight;
    element.scrollTop = Math.min(Math.max(element.scrollTop, lowest), top);
    if (selected === undefined) setOwnMark(next);
    else if (next !== selected) onOpen(next, pointOf(next));
  };
  const pointOf = (index: number): ListPoint => {
    const row = rows.current?.querySelector(`[data-index='${index}']`)?.getBoundingClientRect();
    return { clientX: (row?.left ?? 0) + 24, clientY: row?.bottom ?? 0 };
  };
  const indexOf = (event: MouseEvent) => {
    const row = (event.target as Element).closest<HTMLElement>('[data-index]');
    return row ? Number(row.dataset['index']) : -1;
  };

  const onKeyDown = (event: KeyboardEvent) => {
    const page = Math.max(1, Math.floor((frame.current?.clientHeight ?? 0) / pixels()) - 1);
    const places: Record<string, number> = {
      ArrowDown: marked + 1,
      ArrowUp: marked - 1,
      PageDown: marked + page,
      PageUp: marked - page,
      Home: 0,
      End: count - 1,
    };
    const place = places[event.key];
    if (place !== undefined) mark(place);
    else if (event.key === 'Enter' && marked >= 0) onOpen(marked, pointOf(marked));
    else return;
    event.preventDefault();
  };

  const shown = Array.from(
    { length: Math.max(0, Math.min(view.end, count) - view.first) },
    (_, step) => view.first + step,
  );
  return (
    <div
      ref={frame}
      className="vlist"
      role="listbox"
      aria-label={label}
      aria-activedescendant={marked < 0 ? undefined : `vlist-${marked}`}
      tabIndex={0}
      onScroll={look}
      onKeyDown={onKeyDown}
      onFocus={() => marked < 0 && frame.current?.matches(':focus-visible') && mark(0)}
      onClick={(event) => {
        const index = indexOf(event);
        if (index >= 0) firstClick(event, () => onOpen(index, event));
      }}
      onContextMenu={(event) => {
        const index = indexOf(event);
        if (!onMenu) return;
        event.preventDefault();
        if (index >= 0) onMenu(index, event);
        else if (marked >= 0 && event.button !== 2) onMenu(marked, pointOf(marked));
      }}
    >
      <div
        ref={rows}
        className="vlist-rows"
        style={{ height: `calc(${rowHeight * count}px * var(--fs))` }}
      >
        {shown.map((index) => (
          <div
            key={keyOf(index)}
            id={`vlist-${index}`}
            className="vlist-row"
            role="option"
            aria-selected={index === marked}
            aria-posinset={index + 1}
            aria-setsize={count}
            data-index={index}
            style={{
              top: `calc(${rowHeight * index}px * var(--fs))`,
              height: `calc(${rowHeight}px * var(--fs))`,
            }}
          >
            {renderRow(index)}
          </div>
        ))}
      </div>
    </div>
  );
}
