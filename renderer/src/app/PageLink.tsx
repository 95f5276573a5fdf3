import type { ReactNode } from 'react';
import { useActions } from './AppProvider';
import type { PageKey } from './pageKeys';

interface PageLinkProps {
  page: PageKey;
  /** A button unless given. */
  className?: string;
  children: ReactNode;
}

/** Leads to another page. */
export function PageLink({ page, className = 'btn', children }: PageLinkProps) {
  const { setPage } = useActions();
  return (
    <button type="button" className={className} onClick={() => setPage(page)}>
      {children}
    </button>
  );
}
