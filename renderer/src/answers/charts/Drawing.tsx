import type { ReactNode } from 'react';
import type { Series } from '../spec/types';

/** What `ChartFrame` passes to the drawing. */
export interface DrawingContext {
  width: number;
  height: number;
  /** Indices of the series that the user has hidden in the legend. */
  hidden: readonly number[];
  /** True in documents, where nothing can be pointed at. */
  onPaper?: boolean;
}

interface DrawingProps {
  ctx: DrawingContext;
  /** Label for screen readers. */
  label: string;
  /** True if the drawing has elements that can be pressed. */
  interactive?: boolean;
  children: ReactNode;
}

export function Drawing({ ctx: { width, height }, label, interactive, children }: DrawingProps) {
  return (
    <svg
      viewBox={`0 0 ${width} ${height}`}
      role={interactive ? 'group' : 'img'}
      aria-label={label}
      className="chart-drawing"
    >
      {children}
    </svg>
  );
}

export interface VisibleSeries extends Series {
  /**
   * The index in the chart. It decides the colour and the dashes, also if other series are hidden.
   */
  index: number;
}

export function visibleSeries(
  series: readonly Series[],
  { hidden }: DrawingContext,
): VisibleSeries[] {
  return series
    .map((entry, index) => ({ ...entry, index }))
    .filter(({ index }) => !hidden.includes(index));
}
