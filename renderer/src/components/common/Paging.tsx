/*
 * Shows the current place between a button for the previous page and one for the next; it holds no
 * state, so the place changes only when the parent passes a new `page`.
 */
import { ChevronLeft, ChevronRight } from './icons';
import './Paging.css';

interface PagingProps {
  /** From 1. */
  page: number;
  /**
   * May be 0: page 1 then reads 1 / 1, with both buttons disabled.
   */
  pageCount: number;
  onPage: (page: number) => void;
}

export function Paging({ page, pageCount, onPage }: PagingProps) {
  return (
    <nav className="paging" aria-label="分页">
      <button
        type="button"
        className="btn-icon"
        aria-label="上一页"
        disabled={page <= 1}
        onClick={() => onPage(page - 1)}
      >
        <ChevronLeft />
      </button>
      <span className="paging-place">
        {page} / {Math.max(pageCount, 1)}
      </span>
      <button
        type="button"
        className="btn-icon"
        aria-label="下一页"
        disabled={page >= pageCount}
        onClick={() => onPage(page + 1)}
      >
        <ChevronRight />
      </button>
    </nav>
  );
}
