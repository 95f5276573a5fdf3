/*
 * Draws the page buttons below a shelf and reports the page that the user picks. It keeps no
 * state: the parent changes `page`, and the buttons follow.
 */
import { pageWindow } from './shelfPages';
import '../../ui/Pager.css';

interface ShelfPagerProps {
  /**
   * Counted from 1, like the page numbers passed to `onPage`.
   */
  page: number;
  totalPages: number;
  /** The number of all rows, with its unit. */
  count: string;
  onPage: (page: number) => void;
}

/** Shown below every shelf, even if there is only one page. */
export function ShelfPager({ page, totalPages, count, onPage }: ShelfPagerProps) {
  // At most seven numbers are shown: page 5 of 10 gives 2 to 8. The outer buttons are disabled at
  // the ends, so `onPage` stays within 1 and `totalPages`.
  return (
    <nav className="pager" aria-label="分页">
      <button type="button" disabled={page <= 1} onClick={() => onPage(page - 1)}>
        ‹ 上一页
      </button>
      {pageWindow(page, totalPages).map((number) => (
        <button
          key={number}
          type="button"
          title={`第 ${number} 页`}
          aria-current={number === page ? 'page' : undefined}
          onClick={() => onPage(number)}
        >
          {number}
        </button>
      ))}
      <button type="button" disabled={page >= totalPages} onClick={() => onPage(page + 1)}>
        下一页 ›
      </button>
      <span className="pager-place">
        第 {page}/{totalPages} 页 · 共 {count}
      </span>
    </nav>
  );
}
