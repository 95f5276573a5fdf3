import type { CSSProperties } from 'react';
import { emsOf, textSizeOf } from './textSize';

interface RelationTextProps {
  x: number;
  y: number;
  size: number;
  k: number;
  className?: string;
  /** The maximum width and height of the text, however much other texts grow. */
  room?: readonly [number, number?];
  children: string;
}

/** A text of the drawing, centred at this height; it grows with the texts of the page. */
export function RelationText({ x, y, size, k, className, room, children }: RelationTextProps) {
  const [width = Infinity, height = Infinity] = room ?? [];
  const most = Math.min(width / emsOf(children), height);
  return (
    <text
      x={x}
      y={y}
      className={className}
      style={{ '--size': textSizeOf(size, k), '--most': Math.min(most, 99) } as CSSProperties}
    >
      {children}
    </text>
  );
}
