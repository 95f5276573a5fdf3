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

/** What is written besides the stars, in the centre panel and in the middle of a 三合 palace. */
const OTHER_TEXTS =
  '.mp-center-title span, .mp-center-data > *, .mp-center button, .mp-center-legend span, ' +
  '.mp-sanhe-ages span, .mp-liuyao';

/**
 * Measures every palace and star label after each drawing of the board, in one go and before the
 * frame is painted, and tells when a label or the board's area changes size. Gives what the labels
 * take as their `ref`.
 */
export function useBoardRects(
  area: RefObject<HTMLElement | null>,
  { onRegisterPos, onRegisterStar, onRegisterTexts, onStarBoxChange }: RectHandlers,
): ChipRef {
  const chips = useRef(new Set<HTMLElement>());
  const watch = useRef<ResizeObserver | null>(null);
  const watched = onStarBoxChange !== undefined;
  const changed = useStable(() => onStarBoxChange?.());

  useLayoutEffect(() => {
    const board = area.current;
    if (!board || (!onRegisterPos && !onRegisterStar)) return;
    const plate = board.closest('.canvas-area')?.getBoundingClientRect();
    const origin = { x: plate?.left ?? 0, y: plate?.top ?? 0 };
    if (onRegisterPos)
      for (const frame of board.querySelectorAll<HTMLElement>('[data-dizhi]'))
        onRegisterPos(palaceRect(frame, origin));
    if (onRegisterStar) for (const chip of chips.current) onRegisterStar(starRect(chip, origin));
    onRegisterTexts?.(
      Array.from(board.querySelectorAll(OTHER_TEXTS), (text) => sidesOf(text, origin)),
    );
  });

  useEffect(() => {
    const board = area.current;
    if (!watched || !board) return;
    const observer = new ResizeObserver(changed);
    watch.current = observer;
    observer.observe(board);
    for (const chip of chips.current) observer.observe(chip);
    return () => {
      observer.disconnect();
      watch.current = null;
    };
  }, [area, watched, changed]);

  return useCallback((chip: HTMLElement | null) => {
    if (!chip) return;
    chips.current.add(chip);
    watch.current?.observe(chip);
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
