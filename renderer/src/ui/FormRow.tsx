import type { ReactNode } from 'react';
import './FormRow.css';

/** One line of a form: its label, then its controls, which wrap where the window is narrow. */
export function FormRow({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className="form-row">
      <span className="form-label">{label}</span>
      <div className="form-controls">{children}</div>
    </div>
  );
}
