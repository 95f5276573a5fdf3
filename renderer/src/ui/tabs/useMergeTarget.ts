import type { MergedTab } from '@vondrel/bridge';
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { IS_FLOAT_WIN } from './floatWindow';

interface MergeTargetOptions {
  strip: RefObject<HTMLElement | null>;
  /** A tab is held over the window at this place, or no longer. */
  onHover: (x: number | null) => void;
  onMerge: (merged: MergedTab) => void;
}

/** Lets the tabs of floating windows be dropped on this strip, when it is the main window's. */
export function useMergeTarget({ strip, onHover, onMerge }: MergeTargetOptions): void {
  const reported = useRef('');
  const report = useEffectEvent(() => {
    if (IS_FLOAT_WIN || !strip.current) return;
    const { x, y, width, height } = strip.current.getBoundingClientRect();
    const place = [x, y, width, height].join();
    if (place === reported.current) return;
    reported.current = place;
    desk.window.reportTabRect({ x, y, width, height });
  });
  const hover = useEffectEvent(onHover);
  const merge = useEffectEvent(onMerge);

  // What stands above the strip comes and goes with the tabs.
  useEffect(() => report());

  useEffect(() => {
    if (IS_FLOAT_WIN || !strip.current) return;
    const observer = new ResizeObserver(() => report());
    observer.observe(strip.current);
    const ends = [
      desk.window.onMergeHover((x) => hover(x)),
      desk.window.onMergeTab((merged) => merge(merged)),
      () => observer.disconnect(),
      () => desk.window.reportTabRect(null),
    ];
    return () => ends.forEach((end) => end());
  }, [strip]);
}
