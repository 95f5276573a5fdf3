/*
 * Reads the positions of palaces, star labels and texts from the DOM and hands them to the given
 * handlers, relative to the surrounding `.canvas-area`. A layout effect without dependencies
 * measures after each render, while a `ResizeObserver` reports size changes that happen between
 * renders. Both work on one shared set of labels, which the returned ref callback fills and
 * empties as labels mount and unmount.
 */
import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import type { Rect } from './geometry/shapes';
import type { ChipRef } from './palace/StarChip';
import type { PalaceRect, StarChipRect } from './rects';
import { useStable } from './useStable';

interface RectHandlers {
  onRegisterPos?: (rect: PalaceRect) => void;
  onRegisterStar?: (rect: StarChipRect) => void;
  onRegisterTexts?: (texts: readonly Rect[]) => void;
  onStarBoxChange?: () => void;
}

/** Elements that may contain a text of their own. */
const TEXTS = 'span:not(.mp-hua-none), small, button';

/**
 * Measures every palace and star label after each render, before the frame is painted. Calls
 * `onStarBoxChange` when a label or the board's area changes size. Returns the `ref` for the
 * labels.
 */
export function useBoardRects(
  area: RefObject<HTMLElement | null>,
  { onRegisterPos, onRegisterStar, onRegisterTexts, onStarBoxChange }: RectHandlers,
): ChipRef {
  const chips = useRef(new Set<HTMLElement>());
  const watch = useRef<ResizeObserver | null>(null);
  // The effect below depends on this boolean and not on the handler, so a handler built anew in
  // each render does not tear down the observer.
  const watched = onStarBoxChange !== undefined;
  const changed = useStable(() => onStarBoxChange?.());

  useLayoutEffect(() => {
    const board = area.current;
    if (!board || (!onRegisterPos && !onRegisterStar)) return;
    // Without a `.canvas-area` around the board the origin is 0, 0, and the results are viewport
    // coordinates.
    const plate = board.closest('.canvas-area')?.getBoundingClientRect();
    const origin = { x: plate?.left ?? 0, y: plate?.top ?? 0 };
    if (onRegisterPos)
      for (const frame of board.querySelectorAll<HTMLElement>('[data-dizhi]'))
        onRegisterPos(palaceRect(frame, origin));
    if (onRegisterStar) for (const chip of chips.current) onRegisterStar(starRect(chip, origin));
    onRegisterTexts?.(textRects(board, origin));
  });

  useEffect(() => {
    const board = area.current;
    if (!watched || !board) return;
    const observer = new ResizeObserver(changed);
    watch.current = observer;
    observer.observe(board);
    // React attaches refs before it runs this effect, so the first labels are already in the set
    // but no observer existed for them. Labels that mount later are observed by the ref callback.
    for (const chip of chips.current) observer.observe(chip);
    return () => {
      observer.disconnect();
      watch.current = null;
    };
  }, [area, watched, changed]);

  // The empty dependency list keeps the ref the same function; a new one would make React detach
  // and attach each label again on every render.
  return useCallback((chip: HTMLElement | null) => {
    if (!chip) return;
    chips.current.add(chip);
    watch.current?.observe(chip);
    // React runs this when the label unmounts, so that removed elements are neither measured nor
    // observed any longer.
    return () => {
      chips.current.delete(chip);
      watch.current?.unobserve(chip);
    };
  }, []);
}

interface Origin {
  x: number;
  y: number;
}

function sidesOf(element: Element, origin: Origin) {
  const box = element.getBoundingClientRect();
  const left = box.left - origin.x;
  const top = box.top - origin.y;
  return { left, top, right: left + box.width, bottom: top + box.height };
}

/** The part that is cut off at each side, because a line is higher than its characters. */
const AIR = 0.06;

/** The button that hides the centre has an icon instead of a text. */
const isWritten = (element: Element): boolean =>
  element instanceof HTMLButtonElement ||
  Array.from(element.childNodes).some((node) => node.nodeType === Node.TEXT_NODE);

function textRects(board: HTMLElement, origin: Origin): Rect[] {
  const rects: Rect[] = [];
  for (const text of board.querySelectorAll(TEXTS)) {
    if (!isWritten(text)) continue;
    const { left, top, right, bottom } = sidesOf(text, origin);
    // The shorter side sets the cut for all four sides: a text 40 wide and 20 high loses 1.2 at
    // each side. Elements without an area, such as hidden ones, get 0 and are left out.
    const air = Math.min(right - left, bottom - top) * AIR;
    if (air > 0)
      rects.push({
        left: left + air,
        top: top + air,
        right: right - air,
        bottom: bottom - air,
      });
  }
  return rects;
}

function palaceRect(frame: HTMLElement, origin: Origin): PalaceRect {
  const sides = sidesOf(frame, origin);
  return {
    ...sides,
    dizhi: frame.dataset['dizhi'] ?? '',
    cx: (sides.left + sides.right) / 2,
    cy: (sides.top + sides.bottom) / 2,
  };
}

function starRect(chip: HTMLElement, origin: Origin): StarChipRect {
  const sides = sidesOf(chip, origin);
  return {
    ...sides,
    dizhi: chip.closest<HTMLElement>('[data-dizhi]')?.dataset['dizhi'] ?? '',
    starName: chip.dataset['star'] ?? '',
    x: (sides.left + sides.right) / 2,
    y: (sides.top + sides.bottom) / 2,
    width: sides.right - sides.left,
    height: sides.bottom - sides.top,
  };
}
