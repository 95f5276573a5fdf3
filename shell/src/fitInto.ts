import type { Rect } from './api';

/** Moves a window into the free area of its display and makes it smaller if needed. */
export function fitInto(area: Rect, wanted: Rect): Rect {
  const width = Math.min(wanted.width, area.width);
  const height = Math.min(wanted.height, area.height);
  return {
    x: Math.max(area.x, Math.min(wanted.x, area.x + area.width - width)),
    y: Math.max(area.y, Math.min(wanted.y, area.y + area.height - height)),
    width,
    height,
  };
}
