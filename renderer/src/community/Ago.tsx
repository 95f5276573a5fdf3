import { useClock } from '../lib/useClock';
import { formatRelativeTime } from './model/times';

/** How long ago something was, also on a page that stays open all day. */
export function Ago({ time }: { time?: string }) {
  return useClock(() => formatRelativeTime(time));
}
