/*
 * Draws a bar chart, grouped or stacked, with a tooltip for the hovered category. `layoutBars`
 * turns the chart's values into rectangles without touching React, and `BarChart` renders them.
 * The zones, one per category and as high as the plot, come last in the drawing, so they lie over
 * the bars and a short bar is as easy to point at as a tall one.
 */
import type { BarSpec } from '../spec/types';
import { LabelAxis, type PlotArea, plotArea, ValueAxis } from './Axes';
import { ChartTooltip, rowsAt } from './ChartTooltip';
import { Drawing, type DrawingContext, visibleSeries } from './Drawing';
import { linear, niceTicks } from './geometry/scale';
import { seriesColor } from './palette';
import { useHovered } from './useHovered';

/**
 * Share of a category's band that its bars fill; the rest is split evenly to both sides.
 */
const BAND_SHARE = 0.72;
/**
 * A zero value still shows as a thin line.
 */
const LEAST_HEIGHT = 0.6;

interface Bar {
  series: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The start and end values of the bars in one category. */
function spansOf(values: readonly number[], stacked: boolean): [from: number, to: number][] {
  // Grouped bars start at zero. Stacked ones continue from the last sum on their own side of zero:
  // 3, -2, 4 become 0 to 3, 0 to -2 and 3 to 7.
  if (!stacked) return values.map((value) => [0, value]);
  const sums = { above: 0, below: 0 };
  return values.map((value) => {
    const side = value < 0 ? 'below' : 'above';
    const from = sums[side];
    sums[side] += value;
    return [from, sums[side]];
  });
}

export function layoutBars({ xAxis, series, stacked }: BarSpec, ctx: DrawingContext) {
  const visible = visibleSeries(series, ctx);
  const area: PlotArea = plotArea(ctx);
  const spans = xAxis.map((_, category) =>
    spansOf(
      visible.map(({ values }) => values[category] ?? 0),
      stacked,
    ),
  );
  const ends = spans.flat(2);
  const least = Math.min(0, ...ends);
  // Zero is kept in the range because bars grow from it. With no visible series or with zeros
  // alone, `least + 1` makes the range 0 to 1 instead of an empty one.
  const ticks = niceTicks(least, Math.max(0, least + 1, ...ends));
  const y = linear([ticks[0]!, ticks.at(-1)!], [area.bottom, area.top]);

  const band = (area.right - area.left) / xAxis.length;
  const inner = band * BAND_SHARE;
  // Stacked bars share one place. Otherwise a band of 100 with two series gives an inner width of
  // 72, steps of 36 and bars of 34.5. The lower limit of 1 avoids a division by zero when every
  // series is hidden.
  const step = stacked ? 0 : inner / Math.max(1, visible.length);
  const width = stacked ? inner : Math.max(1, step - 1.5);
  const bars = spans.map((category, i) =>
    category.map(([from, to], k): Bar => {
      const height = Math.max(LEAST_HEIGHT, Math.abs(y(to) - y(from)));
      // `index` is the place in the whole chart, so a bar keeps its colour when others are hidden.
      // A negative bar hangs down from its start; any other is measured upwards from it, so the
      // least height also grows away from the start.
      return {
        series: visible[k]!.index,
        x: area.left + i * band + (band - inner) / 2 + k * step,
        y: to < from ? y(from) : y(from) - height,
        width,
        height,
      };
    }),
  );
  return { visible, area, ticks, y, band, bars };
}

export function BarChart({ spec, ctx }: { spec: BarSpec; ctx: DrawingContext }) {
  const [hovered, zone] = useHovered();
  const { visible, area, ticks, y, band, bars } = layoutBars(spec, ctx);
  const centre = (category: number) => area.left + (category + 0.5) * band;
  return (
    <>
      <Drawing ctx={ctx} label={spec.title ?? '柱状图'}>
        <ValueAxis area={area} ticks={ticks} y={y} />
        <line className="chart-axis" x1={area.left} x2={area.right} y1={y(0)} y2={y(0)} />
        {bars.map((category, i) => (
          <g key={i} opacity={spec.stacked || hovered === null || hovered === i ? 1 : 0.55}>
            {category.map(({ series, ...rect }) => (
              <rect key={series} {...rect} fill={seriesColor(series)} />
            ))}
          </g>
        ))}
        <LabelAxis area={area} labels={spec.xAxis} x={centre} band={band} />
        <g className="chart-zones">
          {spec.xAxis.map((_, i) => (
            <rect
              key={i}
              x={area.left + i * band}
              y={area.top}
              width={band}
              height={area.bottom - area.top}
              {...zone(i)}
            />
          ))}
        </g>
      </Drawing>
      {hovered !== null && (
        <ChartTooltip
          x={centre(hovered)}
          y={area.top + 4}
          containerWidth={ctx.width}
          title={spec.xAxis[hovered]}
          rows={rowsAt(visible, hovered)}
        />
      )}
    </>
  );
}
