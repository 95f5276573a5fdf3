import { centerOf, type Point, type Rect, type Segment } from './shapes';

/** Measures of the short arrows at a palace's border, in pixels. */
export interface ShortGeo {
  /** Distance between neighbouring marks of one palace. */
  SW: number;
  /** Run of a mark on a top or bottom side: across, then along. */
  SA: number;
  SB: number;
  /** Run of a mark on a left or right side; `SC` also parts the outer marks of a corner. */
  SC: number;
  SD: number;
  /** Run of an inner corner mark; outer corner marks run `SCB` both ways. */
  SCA: number;
  SCB: number;
  /** From the arrow's tip to the mark's text. */
  mark: number;
}

export const SHORT_GEO: ShortGeo = {
  SW: 20,
  SA: 9,
  SB: 20.5,
  SC: 18,
  SD: 9,
  SCA: 11,
  SCB: 15.5,
  mark: 11,
};

/** For plates in small panes. */
export const SHORT_GEO_COMPACT: ShortGeo = {
  SW: 10,
  SA: 4.5,
  SB: 10.25,
  SC: 9,
  SD: 4.5,
  SCA: 5.5,
  SCB: 7.75,
  mark: 6,
};

/** Place of the first of `count` marks that are centred on `middle`. */
function shortStart(middle: number, count: number, geo: ShortGeo): number {
  return count <= 1 ? middle : middle - (geo.SW * (count - 1)) / 2;
}

/** The index-th of `count` arrows from a palace's inner side towards the centre. */
export function shortInner(
  rect: Rect,
  dizhi: string,
  count: number,
  index: number,
  geo: ShortGeo,
): Segment {
  const { left, right, top, bottom } = rect;
  const { SA, SB, SC, SD } = geo;
  const center = centerOf(rect);
  const x = shortStart(center.x, count, geo) + geo.SW * index;
  const y = shortStart(center.y, count, geo) + geo.SW * index;
  switch (dizhi) {
    case '子':
      return arrow(x, top, -SA, -SB);
    case '丑':
      return arrow(x, top, SA, -SB);
    case '午':
      return arrow(x, bottom, SA, SB);
    case '未':
      return arrow(x, bottom, -SA, SB);
    case '卯':
      return arrow(right - 2, y, SC, -SD);
    case '辰':
      return arrow(right - 2, y, SC, SD);
    case '酉':
      return arrow(left, y, -SC, SD);
    case '戌':
      return arrow(left, y, -SC, -SD);
    case '寅':
      return innerCorner({ x: right, y: top }, 1, -1, count, index, geo);
    case '巳':
      return innerCorner({ x: right, y: bottom }, 1, 1, count, index, geo);
    case '申':
      return innerCorner({ x: left, y: bottom }, -1, 1, count, index, geo);
    case '亥':
      return innerCorner({ x: left, y: top }, -1, -1, count, index, geo);
    default:
      return { start: center, end: center };
  }
}

/**
 * Marks of a corner palace stand in turn on the upright and on the level border of the centre
 * panel, the later ones further from the corner. `dx` and `dy` point into the centre.
 */
function innerCorner(
  corner: Point,
  dx: 1 | -1,
  dy: 1 | -1,
  count: number,
  index: number,
  geo: ShortGeo,
): Segment {
  const away = count <= 1 ? 0 : geo.SW / 2 + geo.SW * Math.floor(index / 2);
  if (index % 2 === 1) return arrow(corner.x + dx * away, corner.y, dx * geo.SCA, dy * geo.SCB);
  // At 寅 this arrow stops a pixel short, clear of the border line below it.
  const short = dx === 1 && dy === -1 ? 1 : 0;
  return arrow(corner.x, corner.y + dy * away, dx * geo.SCA, dy * geo.SCB + short);
}

/** The index-th of `count` arrows that leave the board from a palace's outer side. */
export function shortOuter(
  rect: Rect,
  dizhi: string,
  count: number,
  index: number,
  geo: ShortGeo,
): Segment {
  const { left, right, top, bottom } = rect;
  const { SA, SB, SC, SD, SCB } = geo;
  const center = centerOf(rect);
  const x = shortStart(center.x, count, geo) + geo.SW * index;
  const y = shortStart(center.y, count, geo) + geo.SW * index;
  const along = SC * index;
  switch (dizhi) {
    case '子':
      return arrow(x - 1, bottom - 1, SA, SB);
    case '丑':
      return arrow(x - 1, bottom - 1, -SA, SB);
    case '午':
      return arrow(x, top, -SA, -SB);
    case '未':
      return arrow(x, top, SA, -SB);
    case '卯':
      return arrow(left, y, -SC, SD);
    case '辰':
      return arrow(left, y, -SC, -SD);
    case '酉':
      return arrow(right, y, SC, -SD);
    case '戌':
      return arrow(right, y, SC, SD);
    case '寅':
      return arrow(left, bottom - along, -SCB, SCB);
    case '巳':
      return arrow(left, top + along, -SCB, -SCB);
    case '申':
      return arrow(right, top + along, SCB, -SCB);
    case '亥':
      return arrow(right, bottom - along, SCB, SCB);
    default:
      return { start: center, end: center };
  }
}

/** Anchor of a short mark's text, beyond the tip and lowered to the text's baseline. */
export function markPos(start: Point, end: Point, geo: ShortGeo): Point {
  const dx = end.x - start.x;
  const dy = end.y - start.y;
  const length = Math.hypot(dx, dy) || 1;
  return { x: end.x + (dx / length) * geo.mark, y: end.y + (dy / length) * geo.mark + 4 };
}

function arrow(x: number, y: number, runX: number, runY: number): Segment {
  return { start: { x, y }, end: { x: x + runX, y: y + runY } };
}
