import { useEffect } from 'react';
import type { Report } from './report';

/** What has arrived of a report is kept when the user leaves the page or closes the window. */
export function useKeptOnLeaving({ stop }: Pick<Report<unknown>, 'stop'>): void {
  useEffect(() => {
    const keep = () => void stop();
    window.addEventListener('pagehide', keep);
    return () => {
      window.removeEventListener('pagehide', keep);
      keep();
    };
  }, [stop]);
}
