import type { ReactNode } from 'react';
import './Toolbar.css';

/** What narrows or changes the list below it: small fields and buttons, in lines where it is narrow. */
export function Toolbar({ children }: { children: ReactNode }) {
  return <div className="toolbar compact">{children}</div>;
}
