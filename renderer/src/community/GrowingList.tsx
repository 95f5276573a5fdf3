/*
 * Wraps rows in a scrolling page whose foot loads more. An error is shown in one place only: above
 * the rows if there are some, with the foot's copy blanked, or else in the foot itself.
 */
import type { ReactNode } from 'react';
import type { Pagination } from '../app';
import { MoreRows, type MoreRowsProps } from '../ui/MoreRows';
import { RetryLine } from './RetryLine';

interface GrowingListProps extends Omit<MoreRowsProps, 'rows'> {
  /**
   * The rows' type doesn't matter here, since the caller renders them as `children`.
   */
  rows: Pagination<unknown>;
  className?: string;
  children: ReactNode;
}

/** A scrolling list in a fixed page. It loads more rows when its end comes near. */
export function GrowingList({ rows, className = '', children, ...foot }: GrowingListProps) {
  const hasRows = rows.list.length > 0;
  return (
    <div className="growing page-scroll">
      {hasRows && rows.error && (
        <RetryLine text={rows.error} onRetry={rows.retry} onLogin={rows.onLogin} />
      )}
      <div className={className} data-stale={rows.isStale || undefined}>
        {children}
      </div>
      <MoreRows rows={hasRows ? { ...rows, error: '' } : rows} {...foot} />
    </div>
  );
}
