import { useSyncExternalStore } from 'react';

const MINUTE = 60_000;

function everyMinute(look: () => void): () => void {
  const timer = setInterval(look, MINUTE);
  return () => clearInterval(timer);
}

/** What is read off the clock, also on a page that stays open for days; looked at once a minute. */
export const useClock = <Told extends string | number>(read: () => Told): Told =>
  useSyncExternalStore(everyMinute, read);
