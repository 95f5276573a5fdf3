import { loadLater } from '../../ui/loadLater';

/** The drawing over a board, loaded when the user first draws. */
export const DrawingLayer = loadLater(
  async () => (await import('./DrawingPalette')).DrawingPalette,
);
