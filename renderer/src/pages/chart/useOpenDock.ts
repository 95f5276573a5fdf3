import { useSyncExternalStore } from 'react';
import { type DockKey, useApp } from '../../app';

const NARROW = matchMedia('(width < 1100px)');

function onResized(changed: () => void): () => void {
  NARROW.addEventListener('change', changed);
  return () => NARROW.removeEventListener('change', changed);
}

/**
 * The open panel beside the board. In a narrow window the board needs the room, so the time panel
 * stays closed until the user opens it.
 */
export function useOpenDock(): DockKey {
  const open = useApp((app) => app.rightDock);
  const isChosen = useApp((app) => app.settings['mingpan.rightDock'] !== undefined);
  const isNarrow = useSyncExternalStore(onResized, () => NARROW.matches);
  return isNarrow && !isChosen ? 'none' : open;
}
