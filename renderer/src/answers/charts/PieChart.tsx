/*
 * Draws a pie or a donut whose slices react to the pointer. `layoutSlices` turns the items into
 * angles and shares without drawing anything, so tests can call it directly, and `PieChart`
 * renders the result. The hovered index is the only state: it enlarges one slice, fades the
 * others, fills the centre of a donut and opens the tooltip. On paper, names beside the pie
 * replace the percentages inside it.
 */
import type { PieSpec } from '../spec/types';
import { ChartTooltip } from './ChartTooltip';
import { Drawing, type DrawingContext } from './Drawing';
import { arcPath, polarPoint } from './geometry/paths';
import { seriesColor } from './palette';
import { SliceNames } from './SliceNames';
import { useHovered } from './useHovered';

const HOLE = 0.58;
const HOVERED = 1.03;
const MIN_LABEL_RATIO = 0.06;
const MAX_LABELS = 8;

export function layoutSlices({ items }: PieSpec, { hidden }: DrawingContext) {
  // The index is taken before filtering, so a slice keeps its colour and hover key when others are
  // hidden.
  const visible = items
    .map((item, index) => ({ ...item, index }))
    .filter(({ index }) => !hidden.includes(index));
  const total = visible.reduce((sum, { value }) => sum + value, 0);
  // Prevents a division by zero below; the component then shows a text instead of a drawing.
  if (total <= 0) return [];
  // With ten equal items, each share is 0.1 and the first eight get labels, since sorting keeps
  // the order of equals. With twenty, 0.05 is below the minimum and none does.
  const labelled = visible
    .filter(({ value }) => value / total >= MIN_LABEL_RATIO)
    .toSorted((a, b) => b.value - a.value)
    .slice(0, MAX_LABELS);
  // Running angle in radians. Shares of 1/4 and 3/4 give slices from 0 to π/2 and from π/2 to 2π.
  let end = 0;
  return visible.map((item) => {
    const start = end;
    const share = item.value / total;
    end += share * 2 * Math.PI;
    return { ...item, share, start, end, isLabelled: labelled.includes(item) };
  });
}

const percent = (share: number, digits = 0) => `${(share * 100).toFixed(digits)}%`;

export function PieChart({ spec, ctx }: { spec: PieSpec; ctx: DrawingContext }) {
  const [hovered, zone] = useHovered();
  const slices = layoutSlices(spec, ctx);
  if (slices.length === 0) return <p className="chart-empty">无可展示的数据</p>;

  const { width, height } = ctx;
  const [cx, cy] = [width / 2, height / 2];
  // The 8 pixels leave room for the hovered slice to grow: a 256 × 150 drawing gives 67, or about
  // 69 when hovered.
  const outer = Math.max(20, Math.min(cx, cy) - 8);
  const inner = spec.donut ? outer * HOLE : 0;
  const labelRadius = spec.donut ? (outer + inner) / 2 : outer * 0.68;
  // Stays undefined if the hovered slice has since been hidden, so nothing is faded and no tooltip
  // appears.
  const current = slices.find(({ index }) => index === hovered);
  return (
    <>
      <Drawing ctx={ctx} label={spec.title ?? '饼图'}>
        {slices.map(({ index, start, end }) => {
          const ring = { cx, cy, inner, outer: index === hovered ? outer * HOVERED : outer };
          return (
            <path
              key={index}
              className="chart-slice"
              d={arcPath(ring, start, end)}
              fill={seriesColor(index)}
              opacity={!current || index === hovered ? 1 : 0.5}
              {...zone(index)}
            />
          );
        })}
        {ctx.onPaper && <SliceNames slices={slices} {...{ cx, cy, outer }} />}
        {slices
          .filter(({ isLabelled }) => isLabelled && !ctx.onPaper)
          .map(({ index, share, start, end }) => (
            <text
              key={index}
              className="chart-slice-label"
              {...polarPoint(cx, cy, labelRadius, (start + end) / 2)}
            >
              {percent(share)}
            </text>
          ))}
        {spec.donut && (
          <text className="chart-centre" x={cx} y={cy}>
            {current ? percent(current.share) : spec.items.length}
          </text>
        )}
      </Drawing>
      {current && (
        <ChartTooltip
          x={cx}
          y={8}
          containerWidth={width}
          title={current.name}
          rows={[
            { label: '数值', value: String(current.value), color: seriesColor(current.index) },
            { label: '占比', value: percent(current.share, 1) },
          ]}
        />
      )}
    </>
  );
}
