import { useSyncExternalStore } from 'react';
import { flushSync } from 'react-dom';

/** The usual width of a drawing in documents, in pixels. It fits on a printed page. */
export const PAPER_WIDTH = 660;
/** For drawings that would leave their sides empty. On phones, their texts are larger like this. */
export const NARROW_PAPER_WIDTH = 460;

let isOnPaper = false;
const listeners = new Set<() => void>();

function follow(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** True while the charts of the page are read for a document. */
export const useOnPaper = (): boolean => useSyncExternalStore(follow, () => isOnPaper);

function drawAll(onPaper: boolean): void {
  isOnPaper = onPaper;
  flushSync(() => {
    for (const listener of listeners) listener();
  });
}

/**
 * Draws all charts as documents need them while `read` runs: equally wide, and with what the page
 * shows only under the pointer. The user sees no change, because nothing is painted meanwhile.
 */
export function withChartsOnPaper<Result>(read: () => Result): Result {
  drawAll(true);
  try {
    return read();
  } finally {
    drawAll(false);
  }
}
