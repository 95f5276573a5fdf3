import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { Card } from './Card';
import { Pager, type PagerProps } from './Pager';
import './PagedList.css';

interface PagedListProps extends PagerProps {
  /** How the rows were chosen: another value leads back to their top. */
  view: unknown;
  /** The rows of the page, or what stands in their place. */
  children: ReactNode;
}

/** A list that scrolls in a fixed page, with its pager below. */
export function PagedList({ view, children, ...pager }: PagedListProps) {
  const scroller = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    scroller.current?.scrollTo(0, 0);
  }, [view]);
  return (
    <Card className="paged">
      <div ref={scroller} className="paged-rows">
        {children}
      </div>
      <Pager {...pager} />
    </Card>
  );
}
