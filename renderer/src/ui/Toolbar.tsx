import type { ReactNode } from 'react';
import './Toolbar.css';

/** Filters and buttons above a list. They wrap in a narrow window. */
export function Toolbar({ children }: { children: ReactNode }) {
  return <div className="toolbar compact">{children}</div>;
}
