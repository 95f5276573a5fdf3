/*
 * Checks the geometry of the relation drawing on boards cast from fixed times. Each test casts a
 * board, builds the layout of a palace through the same steps as the chart, and looks at the
 * resulting nodes and lines. One board is pinned to exact coordinates, while a sweep over many
 * boards checks rules that must hold wherever the labels land. The remaining tests cover arrow
 * directions, the centre palace and the scaling of the canvas.
 */
import {
  buildChartForSource,
  configOf,
  materializeQimenConfig,
  palaceDetailOf,
  type QimenChart,
} from '@vondrel/qimen';
import { expect, test } from 'vitest';
import type { Rect } from '../../edgePoint';
import { buildQimenPalaceLayout, type LayoutEdge, monthNodeOf } from './layout';
import { drawTypeOf, lookOf } from './lineLook';

/**
 * Throws with the time in the message, so a time that gives no board fails here and not later
 * inside the layout.
 */
function cast(askTime: string, settings = {}): QimenChart {
  const chart = buildChartForSource({ askTime, config: materializeQimenConfig(settings) });
  if (!chart) throw new Error(`no board for ${askTime}`);
  return chart;
}

interface Drawn {
  width?: number;
  height?: number;
  growth?: number;
}

/**
 * Hands back the detail together with the layout, because edgeIndex of a line points into
 * detail.edges.
 */
function layoutOf(chart: QimenChart, gong: number, drawn: Drawn = {}) {
  const detail = palaceDetailOf(chart, gong);
  const month = monthNodeOf(chart);
  const wangShuai = configOf(chart, null);
  return { detail, ...buildQimenPalaceLayout({ detail, month, wangShuai, ...drawn }) };
}

/**
 * Label positions leave the layout unrounded, unlike the ends of the lines, so they are rounded
 * before they are compared.
 */
const r2 = (value: number) => Math.round(value * 100) / 100;

/** 开门 over 巽4, with 辛 over 乙. */
const BOARD = cast('2026-02-10 10:30');

test('a whole palace draws its ten lines between the borders of its cards', () => {
  // The ends follow from the base slots. The door's card is centred at y 220 and 54 high, so its
  // line starts at 247; the palace's is centred at 372 and 104 high, so the line ends at 320.
  const { edges } = layoutOf(BOARD, 4);
  expect(edges.map(({ key, a, b }) => [key, a.x, a.y, b.x, b.y])).toEqual([
    ['tianGan--palace', 434.18, 143, 330.47, 320],
    ['diGan--palace', 430, 372, 395, 372],
    ['door--palace', 300, 247, 300, 320],
    ['star--palace', 165.82, 143, 269.53, 320],
    ['tianGan--diGan', 455.27, 143, 494.73, 345],
    ['door--tianGan', 338.94, 193, 411.06, 143],
    ['star--tianGan', 220, 116, 380, 116],
    ['door--diGan', 335.53, 247, 464.47, 345],
    // Bent, because the door stands on the straight way.
    ['star--diGan', 220, 129.5, 482.5, 345],
    ['door--star', 261.06, 193, 188.94, 143],
  ]);
  // These follow the order of the lines above. The second line runs level at y 372 with its middle
  // at x 412.5, and its label stands 14 above it, at 358.
  expect(edges.map(({ label }) => [r2(label.cx), r2(label.cy)])).toEqual([
    // The door is too close on the other side of this line.
    [394.4, 238.58],
    [412.5, 358],
    // Longer texts stand further away from a steep line.
    [277.75, 283.5],
    [205.6, 238.58],
    [497.61, 239.58],
    // The bent line passes close to the middle of this one.
    expect.anything(),
    [300, 102],
    [408.47, 284.85],
    expect.anything(),
    [232.98, 156.49],
  ]);
});

test('a door that overcomes its palace points at it, and stems that clash at each other', () => {
  const { detail, edges } = layoutOf(BOARD, 4);
  const looks = edges.map((line) => {
    const type = drawTypeOf(line, detail.edges[line.edgeIndex]);
    return [line.key, type, lookOf(type).layer, line.arrowAtSource, line.arrowAtTarget];
  });
  expect(looks).toContainEqual(['door--palace', '迫', 2, false, true]);
  expect(looks).toContainEqual(['tianGan--diGan', '冲', 1, true, true]);
});

/** Points along a line, close to each other. */
const pointsOf = ({ a, via, b }: LayoutEdge) =>
  Array.from({ length: 101 }, (_, i) => {
    // Weights of a quadratic curve: halfway, both ends count a quarter and the control point a
    // half.
    const [t, rest] = [i / 100, 1 - i / 100];
    const at = (from: number, over: number, to: number) =>
      from * rest ** 2 + 2 * over * t * rest + to * t ** 2;
    return { x: at(a.x, via.x, b.x), y: at(a.y, via.y, b.y) };
  });

/** From a line to the middle of a label. */
const distance = (line: LayoutEdge, { cx, cy }: Rect) =>
  Math.min(...pointsOf(line).map(({ x, y }) => Math.hypot(x - cx, y - cy)));

/**
 * The border is drawn in by 1, because lines end exactly on the borders of their cards and would
 * otherwise count as crossing them.
 */
const crosses = (line: LayoutEdge, { cx, cy, w, h }: Rect) =>
  pointsOf(line).some(({ x, y }) => Math.abs(x - cx) < w / 2 - 1 && Math.abs(y - cy) < h / 2 - 1);

test.each([1, 1.5])(
  'labels %d times as large cover nothing and stand at their own line, and no line crosses a card',
  (growth) => {
    // Collects every misplaced label before the assertion, so one failing run names all of them.
    const misplaced: string[] = [];
    const days = Array.from({ length: 19 }, (_, i) => i + 10);
    // Spreads the days 10 to 28 over three months and different hours; day 10 becomes 2026-11-10
    // 20:30. All numbers have two digits and no day exceeds 28, so each date exists without
    // padding.
    const times = days.map((day) => `2026-${10 + (day % 3)}-${day} ${10 + (day % 13)}:30`);
    // In 坤2 of the last board, most places along one line are nearer to another line.
    for (const time of [...times, '2026-01-20 21:30']) {
      const board = cast(time);
      for (const { gong } of board.palaces) {
        const { edges, nodes } = layoutOf(board, gong, { growth });
        const cards = nodes.map(({ rect }) => rect);
        edges.forEach((line, i) => {
          const { cx, cy, w, h } = line.label;
          // Compares with the later labels alone, which still checks each pair once.
          const covers = [...cards, ...edges.slice(i + 1).map((edge) => edge.label)].some(
            (card) =>
              Math.abs(cx - card.cx) < (w + card.w) / 2 &&
              Math.abs(cy - card.cy) < (h + card.h) / 2,
          );
          const own = distance(line, line.label);
          // The layout measures along eight straight pieces and this test at 101 points, so a
          // difference up to 0.5 is let pass.
          const isNearer = edges.some(
            (other) => other !== line && distance(other, line.label) < own - 0.5,
          );
          // Where a label finds no room beside its line, it stands on it.
          const isCrossing = [...cards, ...(own < 1 ? [] : [line.label])].some((rect) =>
            crosses(line, rect),
          );
          if (covers || isNearer || isCrossing)
            misplaced.push(
              `${time} ${gong} ${line.key} ${line.label.text}${covers ? ' covers' : ''}${isNearer ? ' nearer' : ''}${isCrossing ? ' crossing' : ''}`,
            );
        });
      }
    }
    expect(misplaced).toEqual([]);
  },
);

test('the centre has doors and stars only on a flying plate, and 中门 no line', () => {
  expect(layoutOf(BOARD, 5).nodes.map(({ key }) => key)).toEqual([
    'palace',
    'month',
    'tianGan',
    'diGan',
  ]);
  // The same time as the fixed board, so the change of plate is the one difference.
  const flying = cast('2026-02-10 10:30', { 'qimen.defaultDish': 'feipan' });
  const home = flying.palaces.find(({ men }) => men === '中门')?.gong ?? 0;
  const { nodes, edges } = layoutOf(flying, home);
  // 中门 has no element, though its card is still drawn.
  expect(nodes.find(({ key }) => key === 'door')?.element).toBeUndefined();
  expect(edges.filter(({ key }) => key.includes('door'))).toEqual([]);
});

test.each([
  [1440, 920, 2, 600, 744],
  [720, 920, 1, 300, 602],
  [0, -5, 1, 300, 372],
])('a drawing of %d × %d has the scale %d', (width, height, scale, cx, cy) => {
  // The smaller ratio sets the scale and the spare space is halved. 720 × 920 keeps scale 1 and
  // moves the palace down by 230, from 372 to 602, while 0 × -5 falls back to the base canvas.
  const layout = layoutOf(BOARD, 4, { width, height });
  expect([layout.scale, layout.nodes[0]?.rect.cx, layout.nodes[0]?.rect.cy]).toEqual([
    scale,
    cx,
    cy,
  ]);
});
