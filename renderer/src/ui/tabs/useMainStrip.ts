import type { TabbarRect } from '@vondrel/bridge';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { IS_FLOAT_WIN } from './floatWindow';

const REFRESH_MS = 1500;
/** How close to the main window's tab strip a tab has to be dropped, in pixels. */
const ZONE = { above: 40, below: 80, beside: 20 };

export interface MainStrip {
  /** In screen coordinates. */
  isOver: (screenX: number, screenY: number) => boolean;
  refresh: () => void;
}

/** Tells a floating window where the tab strip of the main window is. */
export function useMainStrip(): MainStrip {
  const rect = useRef<TabbarRect | null>(null);
  const refresh = useCallback(() => {
    if (!IS_FLOAT_WIN) return;
    desk.window.getMainTabRect().then(
      (answer) => (rect.current = answer.ok ? answer.rect : null),
      () => (rect.current = null),
    );
  }, []);

  useEffect(() => {
    if (!IS_FLOAT_WIN) return;
    refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    return () => clearInterval(timer);
  }, [refresh]);

  return useMemo(
    () => ({
      refresh,
      isOver: (x, y) => rect.current !== null && isNear(rect.current, x, y),
    }),
    [refresh],
  );
}

function isNear({ x, y, width, height }: TabbarRect, screenX: number, screenY: number): boolean {
  return (
    screenX >= x - ZONE.beside &&
    screenX <= x + width + ZONE.beside &&
    screenY >= y - ZONE.above &&
    screenY <= y + height + ZONE.below
  );
}
