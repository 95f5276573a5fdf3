import {
  buildChartForSource,
  configOf,
  materializeQimenConfig,
  palaceDetailOf,
  type QimenChart,
} from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { buildQimenPalaceLayout, monthNodeOf } from './layout';
import { drawTypeOf, lookOf } from './lineLook';

function cast(askTime: string, settings = {}): QimenChart {
  const chart = buildChartForSource({ askTime, config: materializeQimenConfig(settings) });
  if (!chart) throw new Error(`no board for ${askTime}`);
  return chart;
}

function layoutOf(chart: QimenChart, gong: number, size?: [number, number]) {
  const detail = palaceDetailOf(chart, gong);
  const [width, height] = size ?? [];
  const month = monthNodeOf(chart);
  const wangShuai = configOf(chart, null);
  return { detail, ...buildQimenPalaceLayout({ detail, month, wangShuai, width, height }) };
}

const r2 = (value: number) => Math.round(value * 100) / 100;

/** 开门 over 巽4, with 辛 over 乙. */
const BOARD = cast('2026-02-10 10:30');

test('a whole palace draws its ten lines between the borders of its cards', () => {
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
    ['star--diGan', 186.91, 143, 463.09, 345],
    ['door--star', 261.06, 193, 188.94, 143],
  ]);
  expect(edges.map(({ label }) => [r2(label.rect.cx), r2(label.rect.cy)])).toEqual([
    // The door is too close on the other side of this line.
    [394.4, 238.58],
    [412.5, 358],
    [286, 283.5],
    [205.6, 238.58],
    [488.74, 241.32],
    [367.02, 156.49],
    [300, 102],
    [408.47, 284.85],
    // The door stands beside the middle of this line.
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

test('no label touches a card or another label, even at its largest', () => {
  const touching: string[] = [];
  for (let day = 10; day <= 28; day++) {
    const board = cast(`2026-${10 + (day % 3)}-${day} ${10 + (day % 13)}:30`);
    for (const { gong } of board.palaces) {
      const { edges, nodes } = layoutOf(board, gong);
      const labels = edges.map(({ key, label }) => ({ key, rect: label.rect }));
      labels.forEach((one, i) => {
        for (const other of [...nodes, ...labels.slice(i + 1)])
          if (
            Math.abs(one.rect.cx - other.rect.cx) < (one.rect.w + other.rect.w) / 2 &&
            Math.abs(one.rect.cy - other.rect.cy) < (one.rect.h + other.rect.h) / 2
          )
            touching.push(`${day} ${gong} ${one.key} ${other.key}`);
      });
    }
  }
  expect(touching).toEqual([]);
});

test('the centre has doors and stars only on a flying plate, and 中门 no line', () => {
  expect(layoutOf(BOARD, 5).nodes.map(({ key }) => key)).toEqual([
    'palace',
    'month',
    'tianGan',
    'diGan',
  ]);
  const flying = cast('2026-02-10 10:30', { 'qimen.defaultDish': 'feipan' });
  const home = flying.palaces.find(({ men }) => men === '中门')?.gong ?? 0;
  const { nodes, edges } = layoutOf(flying, home);
  expect(nodes.find(({ key }) => key === 'door')?.element).toBeUndefined();
  expect(edges.filter(({ key }) => key.includes('door'))).toEqual([]);
});

test.each([
  [[1440, 920], 2, 600, 744],
  [[720, 920], 1, 300, 602],
  [[0, -5], 1, 300, 372],
])('a drawing of %j has the scale %d', (size, scale, cx, cy) => {
  const layout = layoutOf(BOARD, 4, size as [number, number]);
  expect([layout.scale, layout.nodes[0]?.rect.cx, layout.nodes[0]?.rect.cy]).toEqual([
    scale,
    cx,
    cy,
  ]);
});
