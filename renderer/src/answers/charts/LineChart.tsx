/*
 * Draws a line chart, straight or smooth, with optional filled areas and a tooltip. `layoutLines`
 * computes the ticks, the scales and the points of the visible series, and `LineChart` renders
 * them in layers: axes, guide, lines, labels and finally the zones for the pointer. The hovered
 * index ties the guide, the larger dots and the tooltip together; the tooltip is placed at the
 * highest point of that category, which is the smallest y.
 */
import type { LineSpec } from '../spec/types';
import { LabelAxis, plotArea, ValueAxis } from './Axes';
import { ChartTooltip, rowsAt } from './ChartTooltip';
import { Drawing, type DrawingContext, visibleSeries } from './Drawing';
import { linePath, smoothLinePath } from './geometry/paths';
import { linear, niceTicks } from './geometry/scale';
import { seriesColor, seriesDash } from './palette';
import { useHovered } from './useHovered';

export function layoutLines({ xAxis, series }: LineSpec, ctx: DrawingContext) {
  const visible = visibleSeries(series, ctx);
  const area = plotArea(ctx);
  const values = visible.flatMap((one) => one.values);
  // With every series hidden, `Math.max()` of nothing would be -Infinity, so a plain range of 0 to
  // 1 is used. The lower end is never above zero, but the upper end follows the data: values of -5
  // and -2 ask for ticks from -5 to -2.
  const ticks =
    values.length > 0 ? niceTicks(Math.min(0, ...values), Math.max(...values)) : niceTicks(0, 1);
  const y = linear([ticks[0]!, ticks.at(-1)!], [area.bottom, area.top]);
  const steps = xAxis.length - 1;
  const width = area.right - area.left;
  // The first and last points lie on the edges of the area: five categories stand at 0, 0.25, 0.5,
  // 0.75 and 1 of the width. A single category has no steps and goes to the middle, which also
  // avoids dividing by zero.
  const x = (index: number) => area.left + (steps > 0 ? index / steps : 0.5) * width;
  // One point per category, so a series with too few values continues at 0 and surplus values are
  // left out.
  const lines = visible.map((one) => ({
    ...one,
    points: xAxis.map((_, i) => ({ x: x(i), y: y(one.values[i] ?? 0) })),
  }));
  // The distance between neighbouring points, a quarter of the width for five categories; a single
  // one gets the whole width.
  return { area, ticks, y, x, band: width / Math.max(1, steps), lines };
}

export function LineChart({ spec, ctx }: { spec: LineSpec; ctx: DrawingContext }) {
  const [hovered, zone] = useHovered();
  const { area, ticks, y, x, band, lines } = layoutLines(spec, ctx);
  const pathOf = spec.smooth ? smoothLinePath : linePath;
  // Where the filled area turns down from the line to the bottom edge, before it runs back to the
  // first point and closes.
  const lastX = x(spec.xAxis.length - 1);
  return (
    <>
      <Drawing ctx={ctx} label={spec.title ?? '折线图'}>
        <ValueAxis area={area} ticks={ticks} y={y} />
        <path className="chart-axis" d={`M${area.left},${area.bottom}H${area.right}`} />
        {hovered !== null && (
          <path className="chart-guide" d={`M${x(hovered)},${area.top}V${area.bottom}`} />
        )}
        {lines.map(({ index, points }) => {
          const color = seriesColor(index);
          // Shared by the stroke and the fill, so the area follows the line exactly, smooth or
          // not.
          const path = pathOf(points);
          return (
            <g key={index}>
              {spec.area && (
                <path
                  d={`${path}L${lastX},${area.bottom}H${x(0)}Z`}
                  fill={color}
                  fillOpacity={0.13}
                />
              )}
              <path
                className="chart-line"
                d={path}
                stroke={color}
                strokeDasharray={seriesDash(index)}
              />
              {points.map((point, i) => (
                <circle
                  key={i}
                  cx={point.x}
                  cy={point.y}
                  r={hovered === i ? 3.4 : 2.2}
                  fill={color}
                />
              ))}
            </g>
          );
        })}
        <LabelAxis area={area} labels={spec.xAxis} x={x} band={band} />
        <g className="chart-zones">
          {spec.xAxis.map((_, i) => {
            // A zone reaches half a band to both sides of its point and is cut at the plot's
            // edges. With a width of 400 and five points, the inner zones are 100 wide and the two
            // outer ones 50, so the zones meet without gaps or overlap.
            const left = Math.max(area.left, x(i) - band / 2);
            return (
              <rect
                key={i}
                x={left}
                y={area.top}
                width={Math.min(area.right, x(i) + band / 2) - left}
                height={area.bottom - area.top}
                {...zone(i)}
              />
            );
          })}
        </g>
      </Drawing>
      {hovered !== null && (
        <ChartTooltip
          x={x(hovered)}
          y={
            lines.length > 0 ? Math.min(...lines.map(({ points }) => points[hovered]!.y)) : area.top
          }
          containerWidth={ctx.width}
          title={spec.xAxis[hovered]}
          rows={rowsAt(lines, hovered)}
        />
      )}
    </>
  );
}
