/*
 * Renders a button that opens another page of the window through `setPage`; it reads no state, so
 * a state change alone does not render it again.
 */
import type { ReactNode } from 'react';
import { useActions } from './AppProvider';
import type { PageKey } from './pageKeys';

interface PageLinkProps {
  page: PageKey;
  /** The default looks like a button. */
  className?: string;
  title?: string;
  children: ReactNode;
}

export function PageLink({ page, className = 'btn', title, children }: PageLinkProps) {
  const { setPage } = useActions();
  return (
    <button type="button" className={className} title={title} onClick={() => setPage(page)}>
      {children}
    </button>
  );
}
