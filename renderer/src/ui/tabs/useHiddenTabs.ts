import { type RefObject, useCallback, useEffect, useState } from 'react';

interface HiddenTabs {
  left: boolean;
  right: boolean;
}

/** On which sides a row has more tabs than it shows; to be asked again when it scrolls. */
export function useHiddenTabs(
  row: RefObject<HTMLElement | null>,
  tabs: readonly unknown[],
): HiddenTabs & { look: () => void } {
  const [hidden, setHidden] = useState<HiddenTabs>({ left: false, right: false });
  const look = useCallback(() => {
    if (!row.current) return;
    const { scrollLeft, scrollWidth, clientWidth } = row.current;
    // Positions are fractions of a pixel on enlarged screens.
    const left = scrollLeft > 1;
    const right = scrollLeft + clientWidth < scrollWidth - 1;
    setHidden((now) => (now.left === left && now.right === right ? now : { left, right }));
  }, [row]);
  useEffect(() => {
    if (!row.current) return;
    // Also reports once when it starts, so that new tabs are counted.
    const observer = new ResizeObserver(look);
    for (const each of [row.current, ...row.current.children]) observer.observe(each);
    return () => observer.disconnect();
  }, [row, look, tabs]);
  return { ...hidden, look };
}
