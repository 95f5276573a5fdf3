import { useEffect } from 'react';
import type { Report } from './report';

/** What has arrived of a report is kept when the user leaves the page or closes the window. */
export function useKeptOnLeaving({ leave }: Pick<Report<unknown>, 'leave'>): void {
  useEffect(() => {
    window.addEventListener('pagehide', leave);
    return () => {
      window.removeEventListener('pagehide', leave);
      leave();
    };
  }, [leave]);
}
