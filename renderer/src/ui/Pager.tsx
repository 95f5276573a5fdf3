import { useState } from 'react';
import { jumpTarget, PAGE_SIZES, pageNumbers } from './paging';
import './Pager.css';

interface PagerProps {
  rows: number;
  page: number;
  pageCount: number;
  pageSize: number;
  onPage: (page: number) => void;
  onPageSize: (pageSize: number) => void;
}

export function Pager({ rows, page, pageCount, pageSize, onPage, onPageSize }: PagerProps) {
  const [entry, setEntry] = useState('');
  const jump = () => {
    const target = jumpTarget(entry, pageCount);
    if (target !== undefined) onPage(target);
    setEntry('');
  };
  return (
    <nav className="pager" aria-label="分页">
      <button type="button" disabled={page === 1} onClick={() => onPage(page - 1)}>
        ‹ 上一页
      </button>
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
      <button type="button" disabled={page === pageCount} onClick={() => onPage(page + 1)}>
        下一页 ›
      </button>
      <span className="pager-place">{`共 ${rows} 条 · 第 ${page}/${pageCount} 页`}</span>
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
    </nav>
  );
}
