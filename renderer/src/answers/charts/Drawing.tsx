import type { ReactNode } from 'react';
import type { Series } from '../spec/types';

/** What a frame tells its drawing. */
export interface DrawingContext {
  width: number;
  height: number;
  /** Indices of what the legend has switched off. */
  hidden: readonly number[];
}

interface DrawingProps {
  ctx: DrawingContext;
  /** For those who cannot see it. */
  label: string;
  /** There is something to press in it. */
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
  /** Its place in the chart gives it colour and dashes, whatever else is hidden. */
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
