import { useClock } from '../lib/useClock';
import { formatRelativeTime } from './model/times';

/** How long ago something happened; updates by itself on an open page. */
export function Ago({ time }: { time?: string }) {
  return useClock(() => formatRelativeTime(time));
}
