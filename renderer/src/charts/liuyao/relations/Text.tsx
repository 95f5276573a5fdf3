import type { ReactNode } from 'react';

interface TextProps {
  x: number;
  y: number;
  size: number;
  anchor?: 'start' | 'middle' | 'end';
  /** Emphasis: `ly-dim`, `ly-state`, `ly-hidden`. */
  className?: string;
  spacing?: number;
  children: ReactNode;
}

/** A text of the drawing; all sizes are in units of its canvas. */
export function Text({ x, y, size, anchor = 'middle', className, spacing, children }: TextProps) {
  return (
    <text
      x={x}
      y={y}
      className={className}
      fontSize={size}
      textAnchor={anchor}
      letterSpacing={spacing}
    >
      {children}
    </text>
  );
}
