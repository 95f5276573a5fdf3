import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { Card } from './Card';
import { Pager, type PagerProps } from './Pager';
import './PagedList.css';

interface PagedListProps extends PagerProps {
  /** The filter and the page of the list. If it changes, the list scrolls back to the top. */
  view: unknown;
  /** The rows of the page, or an `EmptyState`. */
  children: ReactNode;
}

/** A scrolling list in a fixed page, with a pager below. */
export function PagedList({ view, children, ...pager }: PagedListProps) {
  const scroller = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    scroller.current?.scrollTo(0, 0);
  }, [view]);
  return (
    <Card className="paged">
      <div ref={scroller} className="paged-rows">
        <div className="paged-width">{children}</div>
      </div>
      <Pager {...pager} />
    </Card>
  );
}
