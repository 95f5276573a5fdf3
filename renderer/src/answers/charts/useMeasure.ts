import { type RefCallback, useCallback, useState } from 'react';

/** What `.chart-card` gives its text at the normal size: see chart.css. */
const CARD_FONT_PX = 12;

/**
 * The width that a chart has for its drawing; 0 until it is measured. Drawings are made at the normal
 * text size and enlarged with the user's, so that labels keep clear of each other at every size.
 */
export function useMeasure(): [ref: RefCallback<HTMLElement>, width: number] {
  const [width, setWidth] = useState(0);
  const ref = useCallback((plot: HTMLElement | null) => {
    if (!plot) return undefined;
    const observer = new ResizeObserver(([entry]) => {
      const scale = Number.parseFloat(getComputedStyle(plot).fontSize) / CARD_FONT_PX;
      const measured = (entry?.contentRect.width ?? 0) / scale;
      // A width that trembles by rounding must not draw the chart for ever.
      if (measured > 0) setWidth((held) => (Math.abs(measured - held) < 0.5 ? held : measured));
    });
    observer.observe(plot);
    return () => observer.disconnect();
  }, []);
  return [ref, width];
}
