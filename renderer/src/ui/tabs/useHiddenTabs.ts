import { type RefObject, useCallback, useEffect, useState } from 'react';

interface HiddenTabs {
  left: boolean;
  right: boolean;
}

/** Tells on which sides tabs are hidden. Call `look` when the row scrolls. */
export function useHiddenTabs(
  row: RefObject<HTMLElement | null>,
  tabs: readonly unknown[],
): HiddenTabs & { look: () => void } {
  const [hidden, setHidden] = useState<HiddenTabs>({ left: false, right: false });
  const look = useCallback(() => {
    if (!row.current) return;
    const { scrollLeft, scrollWidth, clientWidth } = row.current;
    // With display scaling, positions may be fractions of a pixel.
    const left = scrollLeft > 1;
    const right = scrollLeft + clientWidth < scrollWidth - 1;
    setHidden((now) => (now.left === left && now.right === right ? now : { left, right }));
  }, [row]);
  useEffect(() => {
    if (!row.current) return;
    // The observer also fires once at the start, so new tabs are counted.
    const observer = new ResizeObserver(look);
    for (const each of [row.current, ...row.current.children]) observer.observe(each);
    return () => observer.disconnect();
  }, [row, look, tabs]);
  return { ...hidden, look };
}
