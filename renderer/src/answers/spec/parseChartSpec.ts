/*
 * Turns the JSON text of a chart block into a ChartSpec, or into the reason why it can't be drawn.
 * The text is checked for size, parsed, and then read by the branch for its `type` with the
 * readers from ./fields. Errors travel as SpecError from any depth up to parseChartSpec, which
 * turns them into a result. Keys that no reader asks for are ignored.
 */
import { isRecord } from '@vondrel/bridge';
import {
  CHART_LIMITS,
  type Fields,
  pick,
  readAxes,
  readLabelArray,
  readMax,
  readName,
  readNotes,
  readNumber,
  readNumberArray,
  readSeries,
  readSummary,
  optString,
  SpecError,
} from './fields';
import type { ChartSpec, PieSpec, TriadEdge } from './types';

type Reading = { ok: true; spec: ChartSpec } | { ok: false; reason: string };

const { maxAxes, maxBytes, maxPoints, maxTitleChars, maxUnitChars, minMultiSeries } = CHART_LIMITS;

/** Parses the body of a chart block. If it is invalid, `reason` is the first error. */
export function parseChartSpec(raw: string): Reading {
  try {
    return { ok: true, spec: readSpec(parseObject(raw)) };
  } catch (error) {
    if (error instanceof SpecError) return { ok: false, reason: error.message };
    // Other errors are faults of the program, not of the chart, so they are not shown as a reason.
    throw error;
  }
}

function parseObject(raw: string): Fields {
  // Measured in UTF-8 bytes and before parsing, so a huge text is refused without building its
  // objects. A Chinese character usually counts as three.
  if (new TextEncoder().encode(raw).length > maxBytes) throw new SpecError('数据超过 32KB');
  let value: unknown;
  try {
    value = JSON.parse(raw);
  } catch {
    throw new SpecError('JSON 解析失败');
  }
  if (!isRecord(value)) throw new SpecError('顶层必须是对象');
  return value;
}

function readSpec(fields: Fields): ChartSpec {
  const { type } = fields;
  if (typeof type !== 'string') throw new SpecError('缺少 type');
  // Read before the type is known, so an invalid summary is reported even for an unsupported type.
  const common = {
    title: optString(fields.title, maxTitleChars),
    unit: optString(fields.unit, maxUnitChars),
    legend: fields.legend !== false,
    summary: readSummary(fields.summary),
  };
  // The switches default to off and need exactly true; `legend` defaults to on and needs exactly
  // false.
  switch (type) {
    case 'line': {
      const { smooth, area } = fields;
      return { ...common, type, ...readPlot(fields), smooth: smooth === true, area: area === true };
    }
    case 'bar':
      return { ...common, type, ...readPlot(fields), stacked: fields.stacked === true };
    case 'pie':
      return { ...common, type, items: readItems(fields), donut: fields.donut === true };
    case 'radar':
    case 'radar-multi':
      // Both types share one form and differ in the fewest series: 1 for a plain radar, 3 for
      // `radar-multi`.
      return { ...common, type, ...readRadar(fields, type === 'radar' ? 1 : minMultiSeries) };
    case 'triad-matrix':
      return { ...common, type, ...readTriad(fields) };
    default:
      throw new SpecError(`不支持的图表类型：${type}`);
  }
}

function readPlot(fields: Fields) {
  const labels = pick(fields, 'xAxis', 'labels', 'categories', 'x');
  // The labels come first, because their number is the length that every series must have.
  const xAxis = readLabelArray(labels, maxPoints, 'xAxis');
  return { xAxis, series: readSeries(fields.series, xAxis.length) };
}

function readItems(fields: Fields): PieSpec['items'] {
  const list = pick(fields, 'items', 'data', 'slices', 'values');
  if (!Array.isArray(list)) throw new SpecError('items 必须是数组（或提供 data）');
  if (list.length === 0) throw new SpecError('items 不能为空');
  if (list.length > maxPoints) throw new SpecError(`items 超过上限 ${maxPoints}`);
  // There is no short form here: a plain number in the list is refused, as each item must be an
  // object.
  const items = list.map((entry: unknown, i) => {
    if (!isRecord(entry)) throw new SpecError(`items[${i}] 必须是对象`);
    const value = readNumber(entry.value, `items[${i}].value`);
    if (value < 0) throw new SpecError(`items[${i}].value 不能为负`);
    return { name: readName(entry.name, `项${i + 1}`), value };
  });
  // The shares are divided by the sum of the values, which would be 0. Single items may be 0 as
  // long as another is greater.
  if (!items.some(({ value }) => value > 0)) throw new SpecError('items 数值全为 0，无法成图');
  return items;
}

function readRadar(fields: Fields, fewestSeries: number) {
  const { axes, max } = readAxes(fields);
  if (axes.length < 3) throw new SpecError('axes 至少 3 项才能成雷达图');
  // The chart's own `max` comes first, then the one from the indicators, then 100.
  return {
    axes,
    series: readSeries(fields.series, axes.length, fewestSeries),
    max: readMax(fields, max),
    notes: readNotes(fields.notes),
  };
}

function readTriad(fields: Fields) {
  const { nodes, edges } = fields;
  if (!Array.isArray(nodes) || nodes.length !== 3) throw new SpecError('三角矩阵需要 3 个节点');
  const parties = nodes.map((entry: unknown, i) => {
    if (!isRecord(entry)) throw new SpecError(`nodes[${i}] 必须是对象`);
    return { name: readName(entry.name, `对象${i + 1}`) };
  });
  // Missing axes are allowed and give an empty list, but axes that are given must not be empty.
  const held = Object.hasOwn(fields, 'axes');
  const axes = held ? readLabelArray(fields.axes, maxAxes, 'axes') : [];
  if (!Array.isArray(edges) || edges.length !== 3) throw new SpecError('三角矩阵需要 3 条边');
  const read: TriadEdge[] = [];
  // `read` grows while it is passed on, so each edge is compared with those before it. Three
  // different pairs of three parties are all the pairs there are, so none can be missing.
  for (const entry of edges as unknown[]) read.push(readEdge(entry, read, axes.length));
  return {
    nodes: parties,
    edges: read,
    axes,
    overall: Object.hasOwn(fields, 'overall') ? readNumber(fields.overall, 'overall') : undefined,
    notes: readNotes(fields.notes),
  };
}

const isIndex = (value: number) => value >= 0 && value <= 2;

function readEdge(entry: unknown, earlier: readonly TriadEdge[], axes: number): TriadEdge {
  // The number of earlier edges is also the position of this one.
  const field = `edges[${earlier.length}]`;
  if (!isRecord(entry)) throw new SpecError(`${field} 必须是对象`);
  // The cast checks nothing; the integer test below does, and it also refuses texts and missing
  // values.
  const { from, to } = entry as { from: number; to: number };
  if (!Number.isInteger(from) || !Number.isInteger(to))
    throw new SpecError(`${field} 的 from/to 必须是整数下标`);
  if (!isIndex(from) || !isIndex(to)) throw new SpecError(`${field} 下标越界`);
  // Must come before the comparison of sums: 1 and 1 add up to 2, just like 0 and 2, and would
  // pass for a duplicate or take that pair's place.
  if (from === to) throw new SpecError(`${field} 自环非法`);
  // With three parties, the sum of the indices is different for each pair.
  if (earlier.some((edge) => edge.from + edge.to === from + to))
    throw new SpecError(`${field} 与已有边重复`);
  const score = readNumber(entry.score, `${field}.score`);
  const held = Object.hasOwn(entry, 'dims');
  const dims = held ? readNumberArray(entry.dims, maxAxes, `${field}.dims`) : [];
  // Without axes, scores of any accepted length are kept, and chartSpecToTable leaves them out. An
  // edge may also have no `dims` although there are axes.
  if (held && axes > 0 && dims.length !== axes)
    throw new SpecError(`${field}.dims 长度(${dims.length})与 axes(${axes})不一致`);
  return { from, to, score, dims };
}
