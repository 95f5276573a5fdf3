import { useEffect, useReducer } from 'react';
import { formatCountdown } from '../model/times';

/** The time left until an open topic expires, updated every second. */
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
