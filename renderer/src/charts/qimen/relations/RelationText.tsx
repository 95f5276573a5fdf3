import type { CSSProperties, ReactNode } from 'react';

/** The size of a text of the base canvas in a drawing of scale `k`. */
export function textSizeOf(size: number, k: number): number {
  return Math.max(8.5, Math.min(20, Math.round(size * k * 10) / 10));
}

interface RelationTextProps {
  x: number;
  y: number;
  size: number;
  k: number;
  className?: string;
  children: ReactNode;
}

/** A text of the drawing; it grows with the texts of the page. */
export function RelationText({ x, y, size, k, className, children }: RelationTextProps) {
  return (
    <text
      x={x}
      y={y}
      className={className}
      style={{ '--size': textSizeOf(size, k) } as CSSProperties}
    >
      {children}
    </text>
  );
}
