import { useSyncExternalStore } from 'react';
import { formatRelativeTime } from './model/times';

const MINUTE = 60_000;
const currentMinute = () => Math.floor(Date.now() / MINUTE);

function everyMinute(look: () => void): () => void {
  const timer = setInterval(look, MINUTE);
  return () => clearInterval(timer);
}

/** How long ago something was, also on a page that stays open all day. */
export function Ago({ time }: { time?: string }) {
  useSyncExternalStore(everyMinute, currentMinute);
  return formatRelativeTime(time);
}
