import { useEffect } from 'react';
import type { Report } from './report';

/**
 * Stores the part of a report that has arrived when the user leaves the page or closes the window.
 */
export function useKeptOnLeaving({ leave }: Pick<Report<unknown>, 'leave'>): void {
  useEffect(() => {
    window.addEventListener('pagehide', leave);
    return () => {
      window.removeEventListener('pagehide', leave);
      leave();
    };
  }, [leave]);
}
