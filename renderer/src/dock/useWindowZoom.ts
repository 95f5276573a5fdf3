import { useEffect, useState } from 'react';
import { BASE_CANVAS_H, DEFAULT_WINDOW_H } from '../settings/appearance/fontScale';

/** The height of everything above and below the board. */
const FRAME_HEIGHT = DEFAULT_WINDOW_H - BASE_CANVAS_H;

/** The size of a board in percent of its size in the default window. */
export function windowZoomOf(innerHeight: number): number {
  if (!Number.isFinite(innerHeight)) return 100;
  return Math.max(1, Math.round(((innerHeight - FRAME_HEIGHT) / BASE_CANVAS_H) * 100));
}

export function useWindowZoom(): number {
  const [zoom, setZoom] = useState(() => windowZoomOf(window.innerHeight));
  useEffect(() => {
    const update = () => setZoom(windowZoomOf(window.innerHeight));
    update();
    window.addEventListener('resize', update);
    return () => window.removeEventListener('resize', update);
  }, []);
  return zoom;
}
