/*
 * Renders the head of a page, with the title, a note that is left out when empty, and the children
 * last.
 */
import type { ReactNode } from 'react';
import './PageHead.css';

interface PageHeadProps {
  title: string;
  note?: string;
  /** At the right end. */
  children?: ReactNode;
}

export function PageHead({ title, note, children }: PageHeadProps) {
  return (
    <header className="page-head">
      <h1>{title}</h1>
      {note && <p>{note}</p>}
      <div className="page-tools">{children}</div>
    </header>
  );
}
