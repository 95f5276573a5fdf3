import type { MergedTab } from '@vondrel/bridge';
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { IS_FLOAT_WIN } from './floatWindow';

interface MergeTargetOptions {
  strip: RefObject<HTMLElement | null>;
  /**
   * Called while a tab is dragged over the strip, with its x position, and with null when it
   * leaves.
   */
  onHover: (x: number | null) => void;
  onMerge: (merged: MergedTab) => void;
}

/** Accepts tabs of floating windows on this strip, if it is in the main window. */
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

  // Runs after every render, because elements above the strip appear and disappear and move it.
  useEffect(() => report());

  useEffect(() => {
    if (IS_FLOAT_WIN || !strip.current) return;
    const observer = new ResizeObserver(() => report());
    observer.observe(strip.current);
    const ends = [
      desk.window.onMergeHover((x) => hover(x)),
      desk.window.onMergeTab((merged) => merge(merged)),
      // A window that closes during a drag can't report its end.
      desk.window.onFloatClosed(() => hover(null)),
      () => observer.disconnect(),
      () => desk.window.reportTabRect(null),
    ];
    return () => ends.forEach((end) => end());
  }, [strip]);
}
