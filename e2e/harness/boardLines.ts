import type { Page } from 'playwright-core';

/** The largest distance in pixels from a point of these lines to the nearest palace border. */
export const lineEndsOffBorders = (page: Page, lines: string) =>
  page.evaluate((selector) => {
    const palaces = [...document.querySelectorAll('[data-dizhi]')].map((each) =>
      each.getBoundingClientRect(),
    );
    const { left: x0, top: y0 } = document.querySelector('.fg-main')!.getBoundingClientRect();
    const ends = [...document.querySelectorAll<SVGPolylineElement>(selector)].flatMap((line) =>
      [...line.points].map((point) => ({ x: point.x + x0, y: point.y + y0 })),
    );
    if (ends.length === 0) return Infinity;
    const distances = ends.map(({ x, y }) =>
      Math.min(
        ...palaces.map(({ left, right, top, bottom }) => {
          const outside = Math.max(left - x, x - right, top - y, y - bottom);
          const inside = Math.min(x - left, right - x, y - top, bottom - y);
          return outside > 0 ? outside : inside;
        }),
      ),
    );
    return Math.max(...distances);
  }, lines);
