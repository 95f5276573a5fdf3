/*
 * Draws a radar chart: rings, axes, one polygon per visible series, and a tooltip for the hovered
 * axis. `layoutRadar` computes the geometry and `RadarChart` renders it, adding rings and pointer
 * zones from the same centre and radius. What is hovered is an axis, not a series, so the tooltip
 * compares the visible series on that axis. With a single visible series the layout changes: its
 * values stand beside the axis names and the ring values are left out.
 */
import type { RadarSpec } from '../spec/types';
import { ChartTooltip, rowsAt } from './ChartTooltip';
import { Drawing, type DrawingContext, visibleSeries } from './Drawing';
import { arcPath, polarPoint, toPolygonPoints } from './geometry/paths';
import {
  AXIS_LABEL_GAP,
  axisAngle,
  radarPoints,
  radarRadius,
  radarRingValues,
} from './geometry/radar';
import { fmtNum } from './geometry/scale';
import { seriesColor, seriesDash } from './palette';
import { useHovered } from './useHovered';

/** How far outside the rim the pointer still selects an axis. */
const HIT_PAD = 19;

export function layoutRadar({ axes, series, max }: RadarSpec, ctx: DrawingContext) {
  const [cx, cy] = [ctx.width / 2, ctx.height / 2];
  const visible = visibleSeries(series, ctx);
  /** If only one series is visible, its values are written beside the axes. */
  const alone = visible.length === 1 ? visible[0] : undefined;
  // Entries are undefined unless one series stands alone. A missing value is written as 0, and it
  // is drawn as 0 too.
  const values = axes.map((_, i) => alone && fmtNum(alone.values[i] ?? 0));
  const texts = axes.map((name, i) => (alone ? `${name} ${values[i]}` : name));
  // The texts include the values, because a longer label leaves less room at the sides. Measuring
  // the names alone could let the values run out of the drawing.
  const radius = radarRadius(ctx.width, ctx.height, texts);
  // Only the position is clamped: with a `max` of 100, a value of 120 lies on the rim and -5 in
  // the centre, while the written text still says 120 or -5.
  const at = (value: number, axis: number) =>
    polarPoint(
      cx,
      cy,
      Math.min(1, Math.max(0, value / max)) * radius,
      axisAngle(axis, axes.length),
    );
  const shapes = visible.map((one) => ({
    ...one,
    points: axes.map((_, i) => at(one.values[i] ?? 0, i)),
  }));
  return { cx, cy, radius, alone, values, shapes };
}

/**
 * Makes a label grow away from the chart. With four axes the sines are 0, 1, 0 and -1, which gives
 * middle, start, middle and end. The threshold of 0.25 also centres labels that are nearly above
 * or below the chart.
 */
function anchorOf(angle: number): 'start' | 'middle' | 'end' {
  const side = Math.sin(angle);
  if (side > 0.25) return 'start';
  return side < -0.25 ? 'end' : 'middle';
}

export function RadarChart({ spec, ctx }: { spec: RadarSpec; ctx: DrawingContext }) {
  const [hovered, zone] = useHovered();
  const { axes, max, type } = spec;
  const { cx, cy, radius, alone, values, shapes } = layoutRadar(spec, ctx);
  // For a `max` of 100 and a radius of 80, the rings 25, 50, 75 and 100 get radii of 20, 40, 60
  // and 80.
  const rings = radarRingValues(max).map((value) => ({ value, r: (value / max) * radius }));
  const angles = axes.map((_, i) => axisAngle(i, axes.length));
  // A pointer zone reaches this far to both sides of its axis, so the zones meet without gaps:
  // with six axes, 30° each way. They are drawn last to lie above the polygons.
  const half = Math.PI / axes.length;
  // Index -1 yields undefined when nothing is hovered. The same happens if the hovered axis no
  // longer exists, and the tooltip is then omitted.
  const hoveredAngle = angles[hovered ?? -1];
  return (
    <>
      <Drawing ctx={ctx} label={spec.title ?? '雷达图'}>
        {rings.map(({ value, r }) => (
          <polygon
            key={value}
            className="chart-ring"
            points={toPolygonPoints(radarPoints(cx, cy, r, axes.length))}
          />
        ))}
        {!alone &&
          rings.map(({ value, r }) => (
            <text key={value} className="chart-ring-value" x={cx + 3} y={cy - r}>
              {Number(value.toFixed(2))}
            </text>
          ))}
        {angles.map((angle, i) => {
          const rim = polarPoint(cx, cy, radius, angle);
          return (
            <g key={i}>
              <line className="chart-grid" x1={cx} y1={cy} x2={rim.x} y2={rim.y} />
              <text
                className="chart-radar-label"
                textAnchor={anchorOf(angle)}
                {...polarPoint(cx, cy, radius + AXIS_LABEL_GAP, angle)}
              >
                {axes[i]}
                {alone && <tspan dx={4}>{values[i]}</tspan>}
              </text>
            </g>
          );
        })}
        {shapes.map(({ index, points }) => {
          const color = seriesColor(index);
          return (
            <g key={index} fill={color}>
              <polygon
                points={toPolygonPoints(points)}
                fillOpacity={type === 'radar-multi' ? 0.16 : 0.14}
                stroke={color}
                strokeWidth={hovered === null ? 1.8 : 1.4}
                strokeDasharray={seriesDash(index)}
                strokeLinejoin="round"
              />
              {points.map(({ x, y }, i) => (
                <circle key={i} cx={x} cy={y} r={hovered === i ? 3.2 : 1.8} />
              ))}
            </g>
          );
        })}
        <g className="chart-zones">
          {angles.map((angle, i) => (
            <path
              key={i}
              d={arcPath({ cx, cy, outer: radius + HIT_PAD, inner: 0 }, angle - half, angle + half)}
              {...zone(i)}
            />
          ))}
        </g>
      </Drawing>
      {hovered !== null && hoveredAngle !== undefined && shapes.length > 0 && (
        <ChartTooltip
          x={cx + (radius + 20) * Math.sin(hoveredAngle)}
          y={cy - (radius + 10) * Math.cos(hoveredAngle)}
          containerWidth={ctx.width}
          title={axes[hovered]}
          rows={rowsAt(shapes, hovered)}
          footnote={spec.notes?.get(axes[hovered] ?? '')}
        />
      )}
    </>
  );
}
