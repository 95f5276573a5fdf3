/*
 * Checks the layout functions of the charts on plain data, without rendering any component. The
 * helpers `ctx`, `series` and `bars` build small inputs; the arguments of `ctx` are the indices of
 * hidden series, items or edges. Because the drawing area is a round 200 × 100 pixels, the
 * expected coordinates can be worked out by hand.
 */
import { expect, test } from 'vitest';
import type { BarSpec, PieSpec, RadarSpec, TriadSpec } from '../spec/types';
import { layoutBars } from './BarChart';
import { tooltipLeft } from './ChartTooltip';
import { layoutLines } from './LineChart';
import { layoutSlices } from './PieChart';
import { layoutRadar } from './RadarChart';
import { placeNames } from './SliceNames';
import { tablesForPaper } from './tablesForPaper';
import { layoutTriad } from './TriadMatrix';

// Leaves 200 × 100 pixels for the data, starting at 44, 12.
const ctx = (...hidden: number[]) => ({ width: 256, height: 150, hidden });
const series = (...values: number[][]) => values.map((one) => ({ name: '', values: one }));
/**
 * The second category mixes negative and positive values, so bars on both sides of zero are
 * covered by default.
 */
const bars = (more: Partial<BarSpec>): BarSpec => ({
  type: 'bar',
  legend: true,
  xAxis: ['甲', '乙'],
  series: series([10, -5], [5, -5], [15, 10]),
  stacked: false,
  ...more,
});

// The axis spans 20 units over 100 pixels, so a unit is 5 pixels and zero lies at 87. The value -5
// hangs from there with a height of 25, and 10 rises 50 to 37. The remaining series keep the
// numbers 1 and 2, which decide their colours.
test('bars start at zero, side by side, and keep their colour if another is hidden', () => {
  const { ticks, bars: drawn } = layoutBars(bars({}), ctx(0));
  expect(ticks).toEqual([-5, 0, 5, 10, 15]);
  expect(drawn[1]).toEqual([
    { series: 1, x: 158, y: 87, width: 34.5, height: 25 },
    { series: 2, x: 194, y: 37, width: 34.5, height: 50 },
  ]);
});

// Here a unit is 2.5 pixels and zero is again at 87. In the second category, the two values of -5
// stack downwards from 87 and 99.5, while 10 starts again from zero and rises to 62.
test('stacked bars are added up on both sides of zero', () => {
  const { ticks, bars: drawn } = layoutBars(bars({ stacked: true }), ctx());
  expect(ticks).toEqual([-10, 0, 10, 20, 30]);
  expect(drawn.map((bar) => bar.map(({ y, height }) => [y, height]))).toEqual([
    [
      [62, 25],
      [49.5, 12.5],
      [12, 37.5],
    ],
    [
      [87, 12.5],
      [99.5, 12.5],
      [62, 25],
    ],
  ]);
});

// A value of zero still gets a bar 0.6 pixels high, standing on the bottom of the area at 112.
test('bars without values or without series keep an axis', () => {
  const flat = layoutBars(bars({ series: series([0, 0]) }), ctx());
  expect(flat.ticks).toEqual([0, 0.2, 0.4, 0.6, 0.8, 1]);
  expect(flat.bars[0]?.[0]).toMatchObject({ y: 111.4, height: 0.6 });
  expect(layoutBars(bars({}), ctx(0, 1, 2)).ticks.at(-1)).toBe(1);
});

// Three points run from edge to edge, at 44, 144 and 244. A single point is centred at 144.
test('the axis of a line chart includes zero unless all values are negative', () => {
  const line = (...values: number[]) =>
    layoutLines(
      {
        type: 'line',
        legend: true,
        xAxis: values.map(String),
        series: series(values),
        smooth: false,
        area: false,
      },
      ctx(),
    );
  expect(line(60, 90).ticks).toEqual([0, 20, 40, 60, 80, 100]);
  expect(line(-5, -5).ticks).toEqual([-5.6, -5.4, -5.2, -5, -4.8, -4.6, -4.4]);
  expect(line(1, 1, 1).lines[0]?.points.map(({ x }) => x)).toEqual([44, 144, 244]);
  expect(line(1).lines[0]?.points[0]?.x).toBe(144);
});

test('a pie labels at most eight slices, and none of six percent or less', () => {
  const pie = (count: number): PieSpec => ({
    type: 'pie',
    legend: true,
    donut: false,
    items: Array.from({ length: count }, () => ({ name: '', value: 1 })),
  });
  const labelled = (count: number) =>
    layoutSlices(pie(count), ctx()).flatMap(({ isLabelled, index }) => (isLabelled ? index : []));
  expect([labelled(10), labelled(20)]).toEqual([[0, 1, 2, 3, 4, 5, 6, 7], []]);
  // Shares refer to the visible items only, so hiding one of four equal items turns quarters into
  // thirds.
  expect(layoutSlices(pie(4), ctx(0)).map(({ index, share }) => [index, share])).toEqual([
    [1, 1 / 3],
    [2, 1 / 3],
    [3, 1 / 3],
  ]);
  expect(layoutSlices(pie(1), ctx(0))).toEqual([]);
});

// The slice of 90 fills more than half of the pie, so it stands alone on the right and the other
// 24 are on the left. That side has room for floor(204 / 13) + 1 = 16 names, so eight of the
// smallest are dropped.
test('the names of many small slices stand below each other beside the pie', () => {
  const values = [90, ...Array.from({ length: 20 }, () => 1), 40, 5, 1, 1];
  const items = values.map((value, i) => ({ name: String(i), value }));
  const slices = layoutSlices({ type: 'pie', legend: true, donut: false, items }, ctx());
  const names = placeNames(slices, { cx: 330, cy: 110, outer: 102 });
  const named = names.map(({ slice }) => slice.value);
  for (const large of [90, 40, 5]) expect(named).toContain(large);
  for (const side of [true, false]) {
    const heights = names.filter(({ isRight }) => isRight === side).map(({ text }) => text.y);
    const gaps = heights.slice(1).map((y, i) => y - heights[i]!);
    // The right side has one name and no gaps; `Math.min()` of nothing is Infinity, which passes.
    // 12.9 instead of 13 allows for rounding errors.
    expect(Math.min(...gaps)).toBeGreaterThan(12.9);
    expect([heights[0]! >= 0, heights.at(-1)! <= 220]).toEqual([true, true]);
  }
});

// The table is also turned on its side: rows become columns. Fourteen points are split into two
// tables of seven, each with the column of names in front.
test('a table with many points becomes several wide ones for paper', () => {
  const rows = Array.from({ length: 14 }, (_, i) => [`${i}岁`, String(i), String(-i)]);
  const tables = tablesForPaper({ head: ['项目', '财', '事'], rows });
  expect(tables.map(({ head }) => head.length)).toEqual([8, 8]);
  expect(tables[1]?.rows[1]).toEqual(['事', ...[7, 8, 9, 10, 11, 12, 13].map((i) => String(-i))]);
});

// Hiding the second series leaves the first one alone. Its points are clamped to the range from
// the centre to the rim, but the texts keep 120 and -5.
test('a radar of one series writes its values, and keeps them within the rim', () => {
  const radar: RadarSpec = {
    type: 'radar',
    legend: true,
    axes: ['甲', '乙', '丙', '丁'],
    series: series([120, 50, -5, 0], [1, 1, 1, 1]),
    max: 100,
  };
  expect(layoutRadar(radar, ctx()).alone).toBeUndefined();
  const { values, shapes, cx, cy, radius } = layoutRadar(radar, ctx(1));
  expect(values).toEqual(['120', '50', '-5', '0']);
  const [up, right, down] = shapes[0]!.points;
  expect([up!.y, right!.x, down!.y]).toEqual([cy - radius, cx + radius / 2, cy]);
});

test('the strongest and the weakest of three pairs', () => {
  const triad = (...scores: number[]): TriadSpec => ({
    type: 'triad-matrix',
    legend: true,
    nodes: [{ name: '张' }, { name: '李' }, { name: '王' }],
    edges: scores.map((score, i) => ({ from: i, to: (i + 1) % 3, score, dims: [] })),
    axes: [],
  });
  // Returns indices in the original list of edges, so they stay comparable when some are hidden.
  // If only one edge is left, it is both the strongest and the weakest.
  const extremes = (spec: TriadSpec, ...hidden: number[]) => {
    const { strongest, weakest } = layoutTriad(spec, ctx(...hidden));
    return [strongest?.index, weakest?.index];
  };
  expect(extremes(triad(50, 90, 20))).toEqual([1, 2]);
  expect(extremes(triad(20, 90, 20))).toEqual([1, 0]);
  expect(extremes(triad(50, 50, 50))).toEqual([0, 0]);
  expect(extremes(triad(50, 90, 20), 0, 1)).toEqual([2, 2]);
  expect(layoutTriad(triad(150, -20, 50), ctx()).edges.map(({ width }) => width)).toEqual([
    8, 2, 5,
  ]);
});

// The tooltip keeps 2 pixels from either side: 158 + 140 and 90 + 208 both end at 298.
test.each([
  [10, 140, 2],
  [295, 140, 158],
  [295, 208, 90],
  [50, 140, 2],
])('a tooltip at %d stays within 300 pixels', (x, width, left) => {
  expect(tooltipLeft(x, width, 300)).toBe(left);
});
