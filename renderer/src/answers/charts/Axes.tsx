/*
 * Lays out the plot area and draws the two axes that the bar and line charts share. A chart first
 * takes its area from `plotArea`, builds its scales on those edges, and then hands the area and
 * the scales to the axis components. These return bare SVG elements, so they must stand inside a
 * drawing.
 */
import { useMemo } from 'react';
import type { DrawingContext } from './Drawing';
import { axisLabelLines, pickAxisLabelIndices } from './geometry/labels';

export interface PlotArea {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const PAD = { left: 44, right: 12, top: 12, bottom: 38 };
const LEAST = 20;
const AXIS_LINE_H = 11;

/** The area that is left for the data inside the axes. */
export function plotArea({ width, height }: DrawingContext): PlotArea {
  // A width of 300 gives 44 to 288. At a width of 50 nothing would be left, so the area keeps 20
  // units and reaches past the drawing, and the scales never get a reversed range.
  return {
    left: PAD.left,
    top: PAD.top,
    right: PAD.left + Math.max(LEAST, width - PAD.left - PAD.right),
    bottom: PAD.top + Math.max(LEAST, height - PAD.top - PAD.bottom),
  };
}

interface ValueAxisProps {
  area: PlotArea;
  ticks: readonly number[];
  y: (value: number) => number;
}

export function ValueAxis({ area, ticks, y }: ValueAxisProps) {
  return ticks.map((tick) => (
    <g key={tick}>
      <line className="chart-grid" x1={area.left} x2={area.right} y1={y(tick)} y2={y(tick)} />
      <text className="chart-tick" x={area.left - 6} y={y(tick)}>
        {/* Not rounded, because on a fine scale several ticks would show the same number. */}
        {tick}
      </text>
    </g>
  ));
}

interface LabelAxisProps {
  area: PlotArea;
  labels: readonly string[];
  x: (index: number) => number;
  /** The distance between two labels. */
  band: number;
}

export function LabelAxis({ area, labels, x, band }: LabelAxisProps) {
  // Picks again if `labels` is another array, even with equal content, or if the band changes.
  const picked = useMemo(() => pickAxisLabelIndices(labels, band), [labels, band]);
  return picked.map((index) => (
    <text key={index} className="chart-axis-label" y={area.bottom + 13}>
      {axisLabelLines(labels[index] ?? '').map((line, row) => (
        <tspan key={row} x={x(index)} dy={row * AXIS_LINE_H}>
          {line}
        </tspan>
      ))}
    </text>
  ));
}
