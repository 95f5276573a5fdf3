/*
 * Renders a label and its value as one group of a description list, so it belongs inside a `dl`.
 */
import type { ReactNode } from 'react';

interface AboutRowProps {
  label: string;
  value: string;
  /** Buttons behind the value. */
  children?: ReactNode;
}

export function AboutRow({ label, value, children }: AboutRowProps) {
  return (
    <div className="about-row">
      <dt>{label}</dt>
      <dd className="selectable">{value}</dd>
      {children}
    </div>
  );
}
