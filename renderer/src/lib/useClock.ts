import { useSyncExternalStore } from 'react';

const MINUTE = 60_000;

function everyMinute(look: () => void): () => void {
  const timer = setInterval(look, MINUTE);
  return () => clearInterval(timer);
}

/** A value that depends on the time. It is read again every minute. */
export const useClock = <Told extends string | number>(read: () => Told): Told =>
  useSyncExternalStore(everyMinute, read);
