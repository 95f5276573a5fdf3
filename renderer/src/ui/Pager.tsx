/*
 * Draws the controls for moving through a list that is split into pages. The page and its size
 * belong to the caller: a click only reports the wanted value through a callback, and the display
 * changes once the caller renders again with it. Whether `onPageSize` is given decides between the
 * full controls and a plain position text. Only the text typed into the jump field is kept here.
 */
import { useState } from 'react';
import { jumpTarget, PAGE_SIZES, pageCountOf, pageNumbers } from './paging';
import './Pager.css';

export interface PagerProps {
  rows: number;
  /**
   * Counts from 1.
   */
  page: number;
  pageSize: number;
  onPage: (page: number) => void;
  /** Without it, the page size is fixed and the pager has fewer controls. */
  onPageSize?: (pageSize: number) => void;
  /** Shows the position in a shorter form. */
  isBrief?: boolean;
}

/** Renders nothing if all rows fit on the smallest page. */
export function Pager({ rows, page, pageSize, onPage, onPageSize, isBrief }: PagerProps) {
  // If the size can be changed, the smallest size counts instead of the current one. Otherwise
  // choosing a size that holds all rows would remove the selector needed to go back.
  if (rows <= (onPageSize ? PAGE_SIZES[0] : pageSize)) return null;
  const pageCount = pageCountOf(rows, pageSize);
  return (
    <nav className="pager compact" aria-label="分页">
      <button type="button" disabled={page === 1} onClick={() => onPage(page - 1)}>
        ‹ 上一页
      </button>
      {onPageSize && <PageNumbers page={page} pageCount={pageCount} onPage={onPage} />}
      {!onPageSize && (
        <span className="pager-place">
          {isBrief
            ? `${page}/${pageCount}（共 ${rows} 条）`
            : `第 ${page}/${pageCount} 页 · 共 ${rows} 条`}
        </span>
      )}
      <button type="button" disabled={page === pageCount} onClick={() => onPage(page + 1)}>
        下一页 ›
      </button>
      {onPageSize && (
        <>
          <span className="pager-place">{`共 ${rows} 条 · 第 ${page}/${pageCount} 页`}</span>
          <PageJump page={page} pageCount={pageCount} onPage={onPage} />
          <select
            className="field"
            aria-label="每页条数"
            value={pageSize}
            onChange={(event) => onPageSize(Number(event.target.value))}
          >
            {PAGE_SIZES.map((size) => (
              <option key={size} value={size}>{`${size} 条/页`}</option>
            ))}
          </select>
        </>
      )}
    </nav>
  );
}

interface PlaceProps {
  page: number;
  pageCount: number;
  onPage: (page: number) => void;
}

/**
 * A `null` from `pageNumbers` is a gap and becomes an ellipsis. Its key contains the index, so
 * that several gaps would still have different keys.
 */
function PageNumbers({ page, pageCount, onPage }: PlaceProps) {
  return (
    <span className="pager-numbers">
      {pageNumbers(page, pageCount).map((number, index) =>
        number === null ? (
          <span key={`gap${index}`}>…</span>
        ) : (
          <button
            key={number}
            type="button"
            aria-current={number === page ? 'page' : undefined}
            onClick={() => onPage(number)}
          >
            {number}
          </button>
        ),
      )}
    </span>
  );
}

function PageJump({ page, pageCount, onPage }: PlaceProps) {
  const [entry, setEntry] = useState('');
  const jump = () => {
    const target = jumpTarget(entry, pageCount);
    if (target !== undefined) onPage(target);
    // Clears the field even if the entry gave no target, so the placeholder with the current page
    // shows again. After Enter, the empty entry also keeps `onBlur` from jumping a second time.
    setEntry('');
  };
  return (
    <label>
      跳至
      <input
        className="field"
        inputMode="numeric"
        placeholder={String(page)}
        value={entry}
        onChange={(event) => setEntry(event.target.value)}
        onKeyDown={(event) => event.key === 'Enter' && jump()}
        onBlur={() => entry && jump()}
      />
      页
    </label>
  );
}
