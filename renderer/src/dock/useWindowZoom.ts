import { useEffect, useState } from 'react';

/** What stands above and below a board, and the room of a board in the default window. */
const FRAME_HEIGHT = 152;
const BOARD_HEIGHT = 753;

/** How large a board is beside one in the default window, in whole percent. */
export function windowZoomOf(innerHeight: number): number {
  if (!Number.isFinite(innerHeight)) return 100;
  return Math.max(1, Math.round(((innerHeight - FRAME_HEIGHT) / BOARD_HEIGHT) * 100));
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
