import { useActions } from './AppProvider';
import type { PageKey } from './pageKeys';

/** Leads to another page. */
export function PageLink({ page, children }: { page: PageKey; children: string }) {
  const { setPage } = useActions();
  return (
    <button type="button" className="btn" onClick={() => setPage(page)}>
      {children}
    </button>
  );
}
