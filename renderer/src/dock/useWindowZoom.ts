import { useEffect, useState } from 'react';
import { BASE_CANVAS_H, DEFAULT_WINDOW_H } from '../settings/appearance/fontScale';

/** What stands above and below a board. */
const FRAME_HEIGHT = DEFAULT_WINDOW_H - BASE_CANVAS_H;

/** How large a board is beside one in the default window, in whole percent. */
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
