import {
  bianRelationsOf,
  type LiuYaoChart,
  type RelationItem,
  relationsOf,
  type YaoEdge,
} from '@vondrel/liuyao';
import { edgePointOf, type Point, type Rect } from '../../edgePoint';

/**
 * Positions in the drawing. 月建 and 日辰 stand above, the selected line in the middle and the others
 * around it: the inner trigram on the left, the outer one on the right.
 */
export const REL_CANVAS = { w: 790, h: 552 };
export const REL_COL_L = 92;
export const REL_COL_R = 640;
const REL_NODE_W = 156;
const REL_NODE_H = 50;
const REL_BIAN_H = 68;
/**
 * Vertical positions of lines 1 to 6. Line 4 stands a little lower than line 1, clear of the card
 * in the middle.
 */
const ROWS = [392, 320, 248, 396, 248, 174];

export const CENTER: Rect = { cx: 340, cy: 320, w: 216, h: 124 };
export const MONTH: Rect = { cx: 270, cy: 60, w: 164, h: 58 };
export const DAY: Rect = { cx: 520, cy: 60, w: 164, h: 58 };

export function nodeOf(pos: number): Rect {
  const cx = pos <= 3 ? REL_COL_L : REL_COL_R;
  return { cx, cy: ROWS[pos - 1] ?? 0, w: REL_NODE_W, h: REL_NODE_H };
}

/** 变爻 takes the place of the selected line. */
export const changedNodeOf = (pos: number): Rect => ({ ...nodeOf(pos), h: REL_BIAN_H });

export interface RelationLine {
  item: RelationItem;
  a: Point;
  b: Point;
  label: Point;
  width: number;
  opacity: number;
}

const MARGIN = 2;
/** How far several relations of one pair stand apart. */
const APART = 10;
/** Their labels are shifted along the lines by this much, or further if long ones would touch. */
const LABELS_APART = 18;
export const LABEL_SIZE = 12.5;
const LABEL_GAP = 4;
const LABEL_DISTANCE = 15;
/** An end with an arrowhead stops short of the card. */
const ARROW_GAP = 6;

export function linesOf(chart: LiuYaoChart, pos: number): RelationLine[] {
  return [
    ...relationsOf(chart, pos).flatMap(({ target, items }) =>
      bundle(rectOf(target), items, { width: target.kind === 'yao' ? 1.8 : 2.2, opacity: 0.9 }),
    ),
    ...bundle(changedNodeOf(pos), bianRelationsOf(chart, pos), { width: 2, opacity: 0.92 }),
  ];
}

function rectOf({ kind, pos = 0 }: YaoEdge['target']): Rect {
  if (kind === 'yao') return nodeOf(pos);
  return kind === 'month' ? MONTH : DAY;
}

const middleOf = ({ cx, cy }: Rect): Point => ({ x: cx, y: cy });

/** The relations between the chosen line and another card, side by side. */
function bundle(
  target: Rect,
  items: readonly RelationItem[],
  stroke: Pick<RelationLine, 'width' | 'opacity'>,
): RelationLine[] {
  const a = edgePointOf(CENTER, middleOf(target), MARGIN);
  const b = edgePointOf(target, middleOf(CENTER), MARGIN);
  const length = Math.hypot(b.x - a.x, b.y - a.y) || 1;
  const u = { x: (b.x - a.x) / length, y: (b.y - a.y) / length };
  /** A point moved along the line and across it. */
  const moved = ({ x, y }: Point, along: number, across: number): Point => ({
    x: x + u.x * along - u.y * across,
    y: y + u.y * along + u.x * across,
  });
  const widths = items.map(({ type }) => type.length * LABEL_SIZE);
  // Labels stand above or below a flat line, which keeps them between the cards; else to its side.
  const isFlat = Math.abs(u.x) > Math.abs(u.y);
  // The labels stand beside the whole bundle, so that no line crosses them. Those of the outermost
  // cards in the columns have room on the far side, the others on the near one.
  const distance =
    ((items.length - 1) / 2) * APART +
    LABEL_DISTANCE +
    (isFlat ? 0 : (Math.max(...widths) - LABEL_SIZE) / 2);
  const away = [nodeOf(1).cy, nodeOf(6).cy].includes(target.cy) ? -distance : distance;
  const middle = {
    x: (a.x + b.x) / 2 - (isFlat ? 0 : away / u.y),
    y: (a.y + b.y) / 2 + (isFlat ? away / u.x : 0),
  };
  const places = labelPlaces(widths);
  return items.map((item, index) => {
    const offset = (index - (items.length - 1) / 2) * APART;
    return {
      item,
      a: moved(a, item.direction === 'out' ? 0 : ARROW_GAP, offset),
      b: moved(b, item.direction === 'in' ? 0 : -ARROW_GAP, offset),
      label: moved(middle, places[index] ?? 0, 0),
      ...stroke,
    };
  });
}

/** The middles of labels of these widths, put in a row around 0. */
function labelPlaces(widths: readonly number[]): number[] {
  const [first = 0] = widths;
  let place = 0;
  const places = widths.map((width, index) => {
    const before = widths[index - 1];
    if (before !== undefined) place += Math.max(LABELS_APART, (before + width) / 2 + LABEL_GAP);
    return place;
  });
  const middle = (place + (widths.at(-1) ?? 0) / 2 - first / 2) / 2;
  return places.map((at) => at - middle);
}
