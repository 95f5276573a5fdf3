import type { ReactNode } from 'react';
import { useActions } from './AppProvider';
import type { PageKey } from './pageKeys';

interface PageLinkProps {
  page: PageKey;
  /** A button unless given. */
  className?: string;
  /** What is there. */
  title?: string;
  children: ReactNode;
}

/** Leads to another page. */
export function PageLink({ page, className = 'btn', title, children }: PageLinkProps) {
  const { setPage } = useActions();
  return (
    <button type="button" className={className} title={title} onClick={() => setPage(page)}>
      {children}
    </button>
  );
}
