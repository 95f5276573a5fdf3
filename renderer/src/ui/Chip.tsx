import type { ReactNode } from 'react';
import './chip.css';

interface ChipProps {
  label: string;
  /** The number of rows that the filter shows. */
  count?: number;
  title?: string;
  isActive: boolean;
  onPick: () => void;
  /** Shown before the label. */
  children?: ReactNode;
}

/** A filter of a list. */
export function Chip({ label, count, title = label, isActive, onPick, children }: ChipProps) {
  return (
    <button type="button" className="chip" title={title} aria-pressed={isActive} onClick={onPick}>
      {children}
      <span className="chip-name">{label}</span>
      {count !== undefined && <span className="chip-count">{count}</span>}
    </button>
  );
}
