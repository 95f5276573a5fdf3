import { centerOf, clampNum, type Point, type Rect, type Segment } from './shapes';

const ZIHUA_MARK_FONT_RATIO = 0.074;
const ZIHUA_MARK_FONT_MIN = 6;
const ZIHUA_MARK_FONT_MAX = 20;

type Side = 'left' | 'right';
type Level = 'top' | 'bottom';

/**
 * The inner corners that a line towards a corner palace joins: its start on its own palace and its
 * end on the target.
 */
const CORNER_LINES: Readonly<Record<string, readonly [Side, Level, Side, Level]>> = {
  寅: ['left', 'bottom', 'right', 'top'],
  巳: ['left', 'top', 'right', 'bottom'],
  申: ['right', 'top', 'left', 'bottom'],
  亥: ['right', 'bottom', 'left', 'top'],
};

/** Ends of a line between the inner sides of two opposite palaces; `to` is the target's branch. */
export function lineEndpoints(
  fromRect: Rect & { cx: number; cy: number },
  toRect: Rect & { cx: number; cy: number },
  to: string,
): Segment {
  switch (to) {
    case '子':
    case '丑':
    case '午':
    case '未': {
      const upwards = fromRect.cy > toRect.cy;
      return {
        start: { x: fromRect.cx, y: upwards ? fromRect.top : fromRect.bottom },
        end: { x: toRect.cx, y: upwards ? toRect.bottom : toRect.top },
      };
    }
    case '卯':
    case '辰':
      return {
        start: { x: fromRect.left, y: fromRect.cy },
        end: { x: toRect.right, y: toRect.cy },
      };
    case '酉':
    case '戌':
      return {
        start: { x: fromRect.right, y: fromRect.cy },
        end: { x: toRect.left, y: toRect.cy },
      };
  }
  const corner = CORNER_LINES[to];
  if (!corner)
    return { start: { x: fromRect.cx, y: fromRect.cy }, end: { x: toRect.cx, y: toRect.cy } };
  const [startX, startY, endX, endY] = corner;
  return {
    start: { x: fromRect[startX], y: fromRect[startY] },
    end: { x: toRect[endX], y: toRect[endY] },
  };
}

/** Where 三方四正 lines touch a palace: the middle of its inner side, or its inner corner. */
export function sanFangPoint(rect: Rect, dizhi: string): Point {
  const center = centerOf(rect);
  let { x, y } = center;
  if (!'子丑午未'.includes(dizhi)) x = '寅卯辰巳'.includes(dizhi) ? rect.right : rect.left;
  if ('子丑寅亥'.includes(dizhi)) y = rect.top;
  else if ('午未巳申'.includes(dizhi)) y = rect.bottom;
  return { x, y };
}

/**
 * Anchor of a long inner line's text beside the line's end `p` on the target palace. `index`
 * counts the texts of one palace, which stand next to each other.
 */
export function innerTextPos(
  to: string,
  p: Point,
  index: number,
  fromAbove: boolean,
  step: number,
  stepV: number,
): Point {
  const o = 8;
  switch (to) {
    case '子':
    case '丑':
      return { x: p.x + 12 + index * step, y: fromAbove ? p.y - 8 : p.y + 13 };
    case '午':
    case '未':
      return { x: p.x + 12 + index * step, y: fromAbove ? p.y - 13 : p.y + 13 };
    case '卯':
      return { x: p.x + o, y: p.y - 3 * o + index * stepV };
    case '辰':
      return { x: p.x + o, y: p.y - o + index * stepV };
    case '酉':
      return { x: p.x - 3 * o, y: p.y - o + index * stepV };
    case '戌':
      return { x: p.x - 3 * o, y: p.y - 3 * o + index * stepV };
    case '寅':
      return { x: p.x + o + index * step, y: p.y - 2 * o };
    case '巳':
      return { x: p.x + o + index * step, y: p.y + 3 * o };
    case '申':
      return { x: p.x - 2 * o - index * step, y: p.y + 3 * o };
    case '亥':
      return { x: p.x - 2 * o - index * step, y: p.y - 2 * o };
    default:
      return p;
  }
}

/**
 * Font size from which the gaps between the texts of one palace follow. The texts themselves are
 * drawn at the overlay's own size.
 */
export function zihuaMarkFontSize(cell: number): number {
  if (!Number.isFinite(cell) || cell <= 0) return ZIHUA_MARK_FONT_MIN;
  return clampNum(cell * ZIHUA_MARK_FONT_RATIO, ZIHUA_MARK_FONT_MIN, ZIHUA_MARK_FONT_MAX);
}

export function zihuaMarkStep(cell: number, hanzi: boolean): number {
  return zihuaMarkFontSize(cell) * (hanzi ? 1.28 : 0.9);
}

export function zihuaMarkStepV(cell: number, hanzi: boolean): number {
  return zihuaMarkFontSize(cell) * (hanzi ? 1.42 : 1.32);
}
