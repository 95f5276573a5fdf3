import type { BoardLayout, Card } from './boardLayout';
import { type Box, type Carry, centerOf, type Point } from './shapes';

interface Place {
  /** Where the user began to draw it. */
  start: Point;
  bounds: Box;
  /** True for shapes that may frame something. */
  isFrame: boolean;
}

/**
 * Returns a function that moves an item along with the board. It always starts from where the item
 * was drawn, so the item returns exactly to its place when the board does.
 */
export function createKeeper<Item extends object>(
  placeOf: (item: Item) => Place,
  carried: (item: Item, carry: Carry, now: BoardLayout) => Item,
) {
  const drawn = new WeakMap<Item, { original: Item; board: BoardLayout }>();
  return (item: Item, last: BoardLayout, now: BoardLayout): Item => {
    const origin = drawn.get(item) ?? { original: item, board: last };
    const carry = carryOf(placeOf(origin.original), origin.board, now);
    const kept = carried(origin.original, carry, now);
    drawn.set(kept, origin);
    return kept;
  };
}

/** A frame keeps its shape. An arrow may connect two cards, so each end follows its own card. */
function carryOf({ start, bounds, isFrame }: Place, before: BoardLayout, now: BoardLayout): Carry {
  const own = cardAt(before, start) ?? cardAt(before, centerOf(bounds), Infinity);
  const carry = carryWith(own);
  if (isFrame) return carry;
  return (p) => {
    const card = cardAt(before, p) ?? own;
    return (card === own ? carry : carryWith(card))(p);
  };

  function carryWith(card: Card | undefined): Carry {
    const to = card && now.cards[before.cards.indexOf(card)];
    if (!to) return (p) => ({ ...p, scale: 1 });
    const { moves, scale } = changeOf(card, to);
    const framed = isFrame ? moves.filter(({ from }) => isInside(from, bounds)) : [];
    const guides = framed.length > 0 ? framed : moves;
    return (p) => {
      const moved = movedWith(guides, p);
      // On a card with little text, a distant one must not pull an arrow's end off the card.
      const isOnCard = !isFrame && gapTo(card, p) === 0;
      return { ...(isOnCard ? nearestOn(to, moved) : moved), scale };
    };
  }
}

const nearestOn = ({ x, y, w, h }: Box, p: Point): Point => ({
  x: Math.min(x + w, Math.max(x, p.x)),
  y: Math.min(y + h, Math.max(y, p.y)),
});

/** The nearest card, if it is within `reach`. */
function cardAt({ cards }: BoardLayout, p: Point, reach = 0): Card | undefined {
  const gaps = cards.map((card) => gapTo(card, p));
  const least = Math.min(...gaps);
  return least <= reach ? cards[gaps.indexOf(least)] : undefined;
}

/** The old and the new box of something on a card. */
interface Move {
  from: Box;
  to: Box;
  /** By what factor its text has grown. */
  scale: number;
}

interface Change {
  moves: readonly Move[];
  /** By what factor the text on the whole card has grown. */
  scale: number;
}

/** A cache: many shapes are drawn on the same few cards. */
const latest = new WeakMap<Card, { now: Card; change: Change }>();

function changeOf(before: Card, now: Card): Change {
  const known = latest.get(before);
  if (known?.now === now) return known.change;
  const pairs = [...before.marks].flatMap(([key, from]) => {
    const to = now.marks.get(key);
    return to ? { from, to } : [];
  });
  const scales = pairs.filter(({ from }) => from.h > 0).map(({ from, to }) => to.h / from.h);
  const scale = scales.reduce((sum, one) => sum + one, 0) / scales.length || 1;
  const moves = pairs.map(({ from, to }) => ({
    from,
    to,
    scale: from.h > 0 ? to.h / from.h : scale,
  }));
  latest.set(before, { now, change: { moves, scale } });
  return { moves, scale };
}

const isInside = ({ x, y, w, h }: Box, outer: Box): boolean =>
  x >= outer.x && y >= outer.y && x + w <= outer.x + outer.w && y + h <= outer.y + outer.h;

/** The square of the distance from a box; 0 inside it. */
function gapTo({ x, y, w, h }: Box, p: Point): number {
  const across = Math.max(x - p.x, 0, p.x - x - w);
  const down = Math.max(y - p.y, 0, p.y - y - h);
  return across * across + down * down;
}

/**
 * Texts keep their size when palaces get narrower, so no single scale fits a whole board. Each
 * point follows what is next to it, and hardly anything farther away.
 */
function movedWith(moves: readonly Move[], p: Point): Point {
  const sum = { x: 0, y: 0, weight: 0 };
  for (const { from, to, scale } of moves) {
    const weight = 1 / (1 + gapTo(from, p)) ** 2;
    sum.x += weight * (to.x + (p.x - from.x) * scale);
    sum.y += weight * (to.y + (p.y - from.y) * scale);
    sum.weight += weight;
  }
  return { x: sum.x / sum.weight, y: sum.y / sum.weight };
}
