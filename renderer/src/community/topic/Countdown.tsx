import { useEffect, useReducer } from 'react';
import { formatCountdown } from '../model/times';

/** How long an open topic still waits; it counts by itself. */
export function Countdown({ expireTime }: { expireTime: string }) {
  const [, tick] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, []);
  const left = formatCountdown(expireTime);
  return (
    left && (
      <p className="topic-countdown">
        等待研习者接单中，剩余 <b>{left}</b>
      </p>
    )
  );
}
