/*
 * Draws a column head that can sort the table and be dragged to another width. The width isn't
 * stored here: pressing the grip records the start, each move reports a new width, and losing the
 * pointer capture ends the drag.
 */
import { type PointerEvent, useRef } from 'react';
import { MIN_COL_WIDTH } from './columns';

interface ColumnHeadProps {
  label: string;
  className?: string;
  /** Undefined while the table is sorted by another column. */
  direction?: 'asc' | 'desc';
  /** Undefined if the table can't be sorted by this column. */
  onSort?: () => void;
  onWidth: (pixels: number) => void;
}

export function ColumnHead({ label, className, direction, onSort, onWidth }: ColumnHeadProps) {
  // Null while no drag is running, which makes plain moves over the grip do nothing.
  const grip = useRef<{ x: number; width: number } | null>(null);
  const start = (event: PointerEvent<HTMLElement>) => {
    if (event.button !== 0) return;
    const width = event.currentTarget.closest('th')?.offsetWidth ?? 0;
    grip.current = { x: event.clientX, width };
    // With the capture, moves reach the grip even when the pointer has left it.
    event.currentTarget.setPointerCapture(event.pointerId);
    document.documentElement.classList.add('col-resizing');
  };
  const end = () => {
    grip.current = null;
    document.documentElement.classList.remove('col-resizing');
  };
  const sorted = direction && (direction === 'asc' ? 'ascending' : 'descending');
  return (
    <th className={className} aria-sort={sorted}>
      {onSort ? (
        <button type="button" className="persons-sort" onClick={onSort}>
          {label}
          {direction && <small>{direction === 'asc' ? ' ▲' : ' ▼'}</small>}
        </button>
      ) : (
        label
      )}
      <span
        className="persons-grip"
        onPointerDown={start}
        onPointerMove={({ clientX }) => {
          if (!grip.current) return;
          // Measured from the start, so rounding doesn't add up: 120 wide, gripped at 300 and
          // moved to 340 gives 160.
          const width = Math.round(grip.current.width + clientX - grip.current.x);
          onWidth(Math.max(MIN_COL_WIDTH, width));
        }}
        onLostPointerCapture={end}
      />
    </th>
  );
}
