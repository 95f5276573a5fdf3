/*
 * Tests the geometry of linesOf on charts with a single moving line, which is also the selected
 * one. The first test follows one bundle in exact numbers; the second goes through all hexagrams
 * and moving lines, looking for labels that collide.
 */
import { buildLiuYaoChart, combineYao, GUA_64 } from '@vondrel/liuyao';
import { expect, test } from 'vitest';
import type { Rect } from '../../edgePoint';
import {
  CENTER,
  changedNodeOf,
  DAY,
  LABEL_SIZE,
  linesOf,
  MONTH,
  nodeOf,
  type RelationLine,
} from './relationLayout';

const chartOf = (yao: number[], askTime: string) =>
  buildLiuYaoChart({ askTime, method: 'MANUAL', yao });

test('the relations of one pair run side by side, with arrowheads where they act', () => {
  // 山风蛊, whose first line moves on a day of 辰.
  const lines = linesOf(chartOf([6, 7, 7, 8, 8, 7], '2024-02-10 10:30'), 1);
  // Width 2 is given only to relations with the changed line; those with other lines have 1.8,
  // with month and day 2.2.
  const toChanged = lines.filter(({ width }) => width === 2);
  expect(toChanged.map(({ item }) => [item.type, item.direction])).toEqual([
    ['克', 'out'],
    ['化旺', 'out'],
    ['合', 'both'],
  ]);
  // From the middle (340, 320) to the changed line's card at (92, 392), 10 apart.
  const slope = 72 / -248;
  const heights = toChanged.map(({ b }) => b.y - slope * (b.x - 92) - 392);
  // The lines are 10 apart at right angles, but heights are measured vertically, which on this
  // slope makes about 10.41.
  const apart = 10 / Math.cos(Math.atan(slope));
  expect(heights).toEqual([apart, 0, -apart].map((height) => expect.closeTo(height, 5)));
});

/**
 * Counts each character as a square of the font size, as the layout does for its widths.
 */
const boxOf = ({ label, item }: RelationLine): Rect => ({
  cx: label.x,
  cy: label.y,
  w: item.type.length * LABEL_SIZE,
  h: LABEL_SIZE,
});

/** By how much two cards overlap; negative if they don't. */
const overlap = (a: Rect, b: Rect) =>
  Math.min((a.w + b.w) / 2 - Math.abs(a.cx - b.cx), (a.h + b.h) / 2 - Math.abs(a.cy - b.cy));

test('no label covers another or the texts of a card, in any hexagram', () => {
  const covered: string[] = [];
  for (const gua of GUA_64) {
    for (const moving of [1, 2, 3, 4, 5, 6]) {
      const yao = combineYao(gua.lower, gua.upper).map((bit, index) => {
        // 9 and 6 are the moving forms of yang and yin, 7 and 8 those at rest.
        if (index + 1 === moving) return bit ? 9 : 6;
        return bit ? 7 : 8;
      });
      const chart = chartOf(yao, `2024-0${moving}-1${gua.index % 10} 10:30`);
      const labels = linesOf(chart, moving).map(boxOf);
      const others = [1, 2, 3, 4, 5, 6].filter((pos) => pos !== moving).map(nodeOf);
      const cards = [CENTER, MONTH, DAY, changedNodeOf(moving), ...others];
      for (const [index, label] of labels.entries()) {
        // Each pair of labels is compared once, with 1 unit of tolerance. A label may reach up to
        // 9 units into a card, whose edge holds no text.
        const isCovered =
          labels.slice(index + 1).some((other) => overlap(label, other) > 1) ||
          cards.some((card) => overlap(label, card) > 9);
        if (isCovered) covered.push(`${gua.name} ${moving}`);
      }
    }
  }
  expect(covered).toEqual([]);
});
