/*
 * Shows a small box with a title, rows and an optional footnote near a point of the drawing. The
 * chart passes the point in drawing units, and `rowsAt` builds the rows from its visible series.
 */
import { fmtNum } from './geometry/scale';
import type { VisibleSeries } from './Drawing';
import { seriesColor } from './palette';

interface TooltipRow {
  label: string;
  value: string;
  color?: string;
}

interface ChartTooltipProps {
  /** The tooltip is shown above this point of the drawing. */
  x: number;
  y: number;
  containerWidth: number;
  title?: string;
  rows: readonly TooltipRow[];
  footnote?: string;
}

/**
 * In unscaled units, like `containerWidth`; a footnote needs the wider box.
 */
const WIDTH = 140;
const WIDTH_WITH_NOTE = 208;

/**
 * Multiplies by the `--fs` factor in CSS, so positions must be worked out before this step.
 */
const scaled = (pixels: number) => `calc(${pixels}px * var(--fs))`;

/**
 * Centres the box on `x` but keeps 2 units free at the sides. In a container of 300, a box of 140
 * stands at 2 for x 10 and at 158 for x 290. If the container is too narrow, the left limit wins.
 */
export function tooltipLeft(x: number, width: number, containerWidth: number): number {
  return Math.max(2, Math.min(x - width / 2, containerWidth - width - 2));
}

export function ChartTooltip({ x, y, containerWidth, title, rows, footnote }: ChartTooltipProps) {
  const width = footnote ? WIDTH_WITH_NOTE : WIDTH;
  return (
    <div
      className="pop chart-tooltip"
      style={{
        width: scaled(width),
        left: scaled(tooltipLeft(x, width, containerWidth)),
        top: scaled(Math.max(0, y - 6)),
      }}
    >
      {title && <b>{title}</b>}
      {rows.map(({ label, value, color }, i) => (
        <div key={i} className="chart-tooltip-row">
          {color && <i style={{ background: color }} />}
          <span>{label}</span>
          <b>{value}</b>
        </div>
      ))}
      {footnote && <p>{footnote}</p>}
    </div>
  );
}

/** One row for each series, with its value at index `place`. */
export const rowsAt = (series: readonly VisibleSeries[], place: number): TooltipRow[] =>
  series.map(({ name, values, index }) => ({
    label: name,
    value: fmtNum(values[place] ?? 0),
    color: seriesColor(index),
  }));
