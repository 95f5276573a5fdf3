/*
 * Runs chart descriptions through parseChartSpec and, for the last group, on through
 * chartSpecToTable. The cases are small changes to three valid charts, so each failure comes from
 * the changed field. The reasons are compared word for word, which also fixes the order of the
 * checks, because the first error is the one returned.
 */
import { expect, test } from 'vitest';
import { parseChartSpec } from './parseChartSpec';
import { chartSpecToTable } from './specTable';
import type { ChartSpec } from './types';

/**
 * Throws the reason, so a chart that is unexpectedly refused shows why in the test result.
 */
const read = (fields: object): ChartSpec => {
  const reading = parseChartSpec(JSON.stringify(fields));
  if (!reading.ok) throw new Error(reading.reason);
  return reading.spec;
};

const bar = { type: 'bar', xAxis: ['甲', '乙'], series: [{ name: '一', values: [1, 2] }] };
/**
 * The series is in the short form, a list of lists without names.
 */
const radar = { type: 'radar', axes: ['甲', '乙', '丙'], series: [[1, 2, 3]] };
const pair = (from: number, to: number, more = {}) => ({ from, to, score: 50, ...more });
/**
 * The second party has no name and the second edge runs backwards, so the default name and the
 * kept direction are both covered.
 */
const triad = {
  type: 'triad-matrix',
  nodes: [{ name: '张' }, {}, { name: '王' }],
  edges: [pair(0, 1), pair(2, 1), pair(0, 2)],
};

// The case with both an unknown type and a wrong summary expects the summary error, as the common
// fields are read before the type is looked up. The summary with too many keys has 13, one for
// each character.
test.each([
  ['{"type":', 'JSON 解析失败'],
  ['[]', '顶层必须是对象'],
  ['{"type":"bar","xAxis":["甲"],"series":[[1e999]]}', 'series[0].values 含非有限数值'],
  [{ type: 1 }, '缺少 type'],
  [{ type: 'map', summary: 1 }, 'summary 必须是字符串或对象'],
  [{ type: 'map' }, '不支持的图表类型：map'],
  [
    { ...bar, summary: Object.fromEntries([...'一二三四五六七八九十甲乙丙'].entries()) },
    'summary 键数超过上限 12',
  ],
  [{ ...bar, xAxis: Array(61).fill('甲') }, 'xAxis 超过上限 60'],
  [{ ...bar, xAxis: ['甲', ' '] }, 'xAxis 含非法标签'],
  [{ ...bar, series: [] }, 'series 至少 1 个'],
  [{ ...bar, series: [1, {}] }, 'series[0] 必须是对象'],
  [{ ...bar, series: [1, 2, 3, 4] }, 'series[0].values 长度(4)与坐标轴(2)不一致'],
  [{ ...bar, series: Array(7).fill([1, 2]) }, 'series 超过上限 6'],
  [{ type: 'pie', items: [{ value: 0 }] }, 'items 数值全为 0，无法成图'],
  [{ type: 'pie', items: [{ value: -1 }] }, 'items[0].value 不能为负'],
  [{ ...radar, axes: ['甲', '乙'] }, 'axes 至少 3 项才能成雷达图'],
  [{ ...radar, axes: undefined }, 'axes 必须是数组（或提供 indicators / dimensions）'],
  [{ ...radar, type: 'radar-multi' }, 'series 至少 3 个'],
  [{ ...radar, max: '5' }, 'max 必须是正数'],
  [{ ...triad, axes: [] }, 'axes 不能为空'],
  [{ ...triad, edges: [pair(0, 1), pair(1, 0), pair(1, 2)] }, 'edges[1] 与已有边重复'],
  [{ ...triad, edges: [pair(0, 3), pair(1, 0), pair(1, 2)] }, 'edges[0] 下标越界'],
  [
    { ...triad, axes: ['甲'], edges: [pair(0, 1, { dims: [1, 2] }), pair(1, 2), pair(0, 2)] },
    'edges[0].dims 长度(2)与 axes(1)不一致',
  ],
])('%j cannot be drawn: %s', (body, reason) => {
  // Texts are passed as they are, because JSON.stringify could not produce them: it would write
  // Infinity as null, not as 1e999. It also removes `axes: undefined`, so that case really has no
  // such key.
  const raw = typeof body === 'string' ? body : JSON.stringify(body);
  expect(parseChartSpec(raw)).toEqual({ ok: false, reason });
});

test('the size is limited in bytes, not characters', () => {
  const filled = (bytes: number) => {
    const empty = JSON.stringify({ ...bar, more: '' });
    // The three Chinese characters count as one each in `length` but take three bytes in UTF-8,
    // hence two more for each.
    const letters = bytes - empty.length - 2 * '甲乙一'.length;
    return JSON.stringify({ ...bar, more: 'x'.repeat(letters) });
  };
  // The limit itself, 32 × 1024 = 32,768 bytes, is still accepted.
  expect(parseChartSpec(filled(32_768))).toMatchObject({ ok: true });
  expect(parseChartSpec(filled(32_769))).toEqual({ ok: false, reason: '数据超过 32KB' });
});

test('other keys, short forms and missing names are filled in', () => {
  // `legend` is off only for false, so 0 leaves it on.
  expect(read({ type: 'line', categories: ['甲', '乙'], series: [1, 2], legend: 0 })).toMatchObject(
    {
      xAxis: ['甲', '乙'],
      series: [{ name: '系列1', values: [1, 2] }],
      legend: true,
      smooth: false,
    },
  );
  // A null `max` counts as not given. The maximum then comes from the indicators, where -1 is
  // passed over and 10 is the first positive one.
  expect(
    read({
      type: 'radar',
      indicators: [
        '甲',
        { text: '乙', max: -1 },
        { name: '丙', maxValue: 10 },
        { label: '丁', max: 20 },
      ],
      series: [{ seriesName: '一', points: [1, 2, 3, 4] }],
      max: null,
    }),
  ).toMatchObject({ axes: ['甲', '乙', '丙', '丁'], max: 10, series: [{ name: '一' }] });
  expect(read({ type: 'pie', slices: [{ value: 0 }, { name: '乙', value: 5 }] })).toMatchObject({
    items: [
      { name: '项1', value: 0 },
      { name: '乙', value: 5 },
    ],
  });
});

test('long texts are cut to their limit', () => {
  const spec = read({
    ...bar,
    title: '题'.repeat(41),
    unit: '单'.repeat(9),
    summary: { a: {}, b: '' },
  });
  expect(spec.title).toBe(`${'题'.repeat(39)}…`);
  expect(spec.unit).toBe(`${'单'.repeat(7)}…`);
  // The nested object is dropped, while the empty text stays.
  expect(spec.summary).toEqual(new Map([['b', '']]));
  expect(read({ ...bar, title: ' ' }).title).toBeUndefined();
});

// The pie adds up to 2.5, so 1 is 40.0%. Edges without `dims` give rows that are shorter than the
// head.
test.each([
  [
    bar,
    ['项目', '一'],
    [
      ['甲', '1'],
      ['乙', '2'],
    ],
  ],
  [
    { type: 'pie', items: [{ value: 1 }, { value: 1.25 }, { value: 0.25 }] },
    ['项目', '数值', '占比'],
    [
      ['项1', '1', '40.0%'],
      ['项2', '1.3', '50.0%'],
      ['项3', '0.3', '10.0%'],
    ],
  ],
  [
    { ...triad, axes: ['性情'], edges: [pair(0, 1, { dims: [9] }), pair(2, 1), pair(0, 2)] },
    ['关系', '总分', '性情'],
    [
      ['张 × 对象2', '50', '9'],
      ['王 × 对象2', '50'],
      ['张 × 王', '50'],
    ],
  ],
])('the table of %j', (fields, head, rows) => {
  expect(chartSpecToTable(read(fields))).toEqual({ head, rows });
});
