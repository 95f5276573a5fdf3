import type { MergedTab } from '@vondrel/bridge';
import { type RefObject, useEffect, useEffectEvent } from 'react';
import { IS_FLOAT_WIN } from './floatWindow';

interface MergeTargetOptions {
  strip: RefObject<HTMLElement | null>;
  /** A tab is held over the window at this place, or no longer. */
  onHover: (x: number | null) => void;
  onMerge: (merged: MergedTab) => void;
}

/** Lets the tabs of floating windows be dropped on this strip, when it is the main window's. */
export function useMergeTarget({ strip, onHover, onMerge }: MergeTargetOptions): void {
  const hover = useEffectEvent(onHover);
  const merge = useEffectEvent(onMerge);
  useEffect(() => {
    const element = strip.current;
    if (IS_FLOAT_WIN || !element) return;
    const report = () => {
      const { x, y, width, height } = element.getBoundingClientRect();
      desk.window.reportTabRect({ x, y, width, height });
    };
    const observer = new ResizeObserver(report);
    observer.observe(element);
    window.addEventListener('resize', report);
    const ends = [
      desk.window.onMergeHover((x) => hover(x)),
      desk.window.onMergeTab((merged) => merge(merged)),
    ];
    return () => {
      for (const end of ends) end();
      window.removeEventListener('resize', report);
      observer.disconnect();
      desk.window.reportTabRect(null);
    };
  }, [strip]);
}
