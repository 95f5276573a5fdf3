import { type RefCallback, useCallback, useState } from 'react';

/** The font size of `.chart-card` at the normal text size; see chart.css. */
export const CARD_FONT_PX = 12;

/**
 * Measures the width for a drawing; 0 until it is measured. Drawings are laid out for the normal
 * text size and then scaled with the user's, so that labels don't overlap at any size.
 */
export function useMeasure(): [ref: RefCallback<HTMLElement>, width: number] {
  const [width, setWidth] = useState(0);
  const ref = useCallback((plot: HTMLElement | null) => {
    if (!plot) return undefined;
    const observer = new ResizeObserver(([entry]) => {
      const scale = Number.parseFloat(getComputedStyle(plot).fontSize) / CARD_FONT_PX;
      const measured = (entry?.contentRect.width ?? 0) / scale;
      // Ignores rounding errors, which could cause endless renders.
      if (measured > 0) setWidth((held) => (Math.abs(measured - held) < 0.5 ? held : measured));
    });
    observer.observe(plot);
    return () => observer.disconnect();
  }, []);
  return [ref, width];
}
