import { twoDigits } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';

interface ClockProps {
  endsAt: number;
  /** Called once, when the time is up. */
  onEnd: () => void;
}

const WARNING_S = 300;

const secondsTo = (moment: number) => Math.max(0, Math.ceil((moment - Date.now()) / 1000));

export function Clock({ endsAt, onEnd }: ClockProps) {
  const [left, setLeft] = useState(() => secondsTo(endsAt));
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    let isOver = false;
    const look = () => {
      const seconds = secondsTo(endsAt);
      setLeft(seconds);
      if (seconds > 0 || isOver) return;
      isOver = true;
      end();
    };
    look();
    const timer = setInterval(look, 1000);
    // The web view throttles the timers of hidden pages, so this checks when the page is shown
    // again.
    document.addEventListener('visibilitychange', look);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', look);
    };
  }, [endsAt]);
  return (
    <time className="exam-clock" data-late={left < WARNING_S || undefined}>
      剩余 {twoDigits(Math.floor(left / 60))}:{twoDigits(left % 60)}
    </time>
  );
}
