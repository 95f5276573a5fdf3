import type { Rect } from './api';

/** Puts a window wholly into the free area of its display, at a smaller size if need be. */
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
