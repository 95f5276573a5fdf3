import {
  type PointerEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { boundaryAt, placeAfterMove } from './boundary';
import { IS_FLOAT_WIN } from './floatWindow';
import type { MainStrip } from './useMainStrip';

/** A shorter movement counts as a click, in pixels. */
const THRESHOLD = 5;
/**
 * How far the pointer may leave the strip (up or down) and the window (sideways) before the tab is
 * torn off.
 */
const BAND = { across: 4, along: 20 };

export interface DraggedTab {
  id: string;
  /**
   * `strip`: the tab moves within the strip. `out`: it becomes a window when dropped. In a floating
   * window, dragging moves the `window` along, or puts the tab into the main window (`merge`).
   */
  over: 'strip' | 'out' | 'window' | 'merge';
  /** Horizontal movement since the press. */
  dx: number;
  /** Position of the pointer in the page. */
  x: number;
  y: number;
}

export type Dropped =
  | { kind: 'move'; from: number; to: number }
  /** `at` is a position on the screen. */
  | { kind: 'out'; id: string; at: { x: number; y: number } }
  | { kind: 'merge'; id: string; screenX: number };

interface Press {
  id: string;
  from: number;
  x: number;
  y: number;
  screenX: number;
  screenY: number;
  windowX: number;
  windowY: number;
  /**
   * The state of the drag. It is not read from React's state, because the next move may arrive
   * before the render.
   */
  over?: DraggedTab['over'];
}

interface TabDragOptions {
  strip: RefObject<HTMLElement | null>;
  /** The element that contains the tabs, each with its id in `data-tab`. */
  row: RefObject<HTMLElement | null>;
  mainStrip: MainStrip;
  /** Shows where the tab would land; null removes the mark. */
  onPreview: (boundary: number | null) => void;
  onDrop: (dropped: Dropped) => void;
}

/** Lets the user drag tabs within their strip, out of the main window, and back into it. */
export function useTabDrag({ strip, row, mainStrip, onPreview, onDrop }: TabDragOptions) {
  const press = useRef<Press | null>(null);
  // The browser reports a click after a drag, too.
  const dropped = useRef(false);
  const [dragged, setDragged] = useState<DraggedTab | null>(null);

  const end = () => {
    if (press.current?.over === 'merge') desk.window.mergeHover(null);
    press.current = null;
    setDragged(null);
    onPreview(null);
  };

  const cancelOnEscape = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || !press.current?.over) return;
    dropped.current = true;
    end();
  });
  useEffect(() => {
    window.addEventListener('keydown', cancelOnEscape);
    return () => window.removeEventListener('keydown', cancelOnEscape);
  }, []);

  const onPointerDown = (event: PointerEvent) => {
    dropped.current = false;
    const target = event.target as HTMLElement;
    const tab = target.closest<HTMLElement>('[data-tab]');
    if (event.button !== 0 || !tab || target.closest('button')) return;
    press.current = {
      id: tab.dataset['tab'] ?? '',
      from: [...(row.current?.querySelectorAll('[data-tab]') ?? [])].indexOf(tab),
      x: event.clientX,
      y: event.clientY,
      screenX: event.screenX,
      screenY: event.screenY,
      windowX: window.screenX,
      windowY: window.screenY,
    };
    tab.setPointerCapture(event.pointerId);
    mainStrip.refresh();
  };

  const onPointerMove = (event: PointerEvent) => {
    const start = press.current;
    if (!start) return;
    // The button was released without an event here, for example because the tab was removed.
    if (event.buttons === 0) return end();
    const { clientX: x, clientY: y, screenX, screenY } = event;
    // A floating window moves with the pointer, so the distance is measured on the screen.
    const way = { x: screenX - start.screenX, y: screenY - start.screenY };
    const leaves = !IS_FLOAT_WIN && isBeyond(strip.current, x, y);
    if (!start.over && !leaves && Math.max(Math.abs(way.x), Math.abs(way.y)) <= THRESHOLD) return;

    const next: DraggedTab = { id: start.id, over: 'strip', dx: x - start.x, x, y };
    if (IS_FLOAT_WIN) {
      next.over = mainStrip.isOver(screenX, screenY) ? 'merge' : 'window';
      if (next.over === 'merge') desk.window.mergeHover(screenX);
      else {
        if (start.over === 'merge') desk.window.mergeHover(null);
        desk.window.moveFloatTo(start.windowX + way.x, start.windowY + way.y);
      }
    } else if (leaves || start.over === 'out') {
      next.over = 'out';
      onPreview(null);
    } else {
      const boundary = boundaryAt(row.current, x, start.id);
      onPreview(placeAfterMove(start.from, boundary) === start.from ? null : boundary);
    }
    start.over = next.over;
    setDragged(next);
  };

  const onPointerUp = (event: PointerEvent) => {
    const start = press.current;
    if (!start) return;
    end();
    const { id, from, over } = start;
    const { screenX, screenY } = event;
    if (!over) return;
    if (over === 'out') onDrop({ kind: 'out', id, at: { x: screenX, y: screenY } });
    else if (over === 'merge') onDrop({ kind: 'merge', id, screenX });
    else if (over === 'strip') {
      const to = placeAfterMove(from, boundaryAt(row.current, event.clientX, id));
      if (to === from) return;
      onDrop({ kind: 'move', from, to });
    }
    dropped.current = true;
  };

  return {
    dragged,
    /** True if the current click event only ended a drag. */
    isDropClick: () => dropped.current,
    handlers: { onPointerDown, onPointerMove, onPointerUp, onPointerCancel: end },
  };
}

function isBeyond(strip: HTMLElement | null, x: number, y: number): boolean {
  const { top, bottom } = strip?.getBoundingClientRect() ?? { top: 0, bottom: 40 };
  return (
    y < top - BAND.across ||
    y > bottom + BAND.across ||
    x < -BAND.along ||
    x > window.innerWidth + BAND.along
  );
}
