import { anchorOf, applyAnchor } from './anchor';
import { type ChapterPlace, type Progress, writeProgress } from './progress';

export interface PositionKeeper {
  save: () => void;
  /** Call this when the open chapter has another place in the book. */
  follow: (place: ChapterPlace) => void;
  /**
   * Call this after another chapter was rendered, or the same one was chosen again. Scrolls to its
   * top.
   */
  begin: () => void;
  /** Call this while the area is still in the document, because it reads the position once more. */
  end: () => void;
}

interface Opening {
  assetId: string;
  place: ChapterPlace;
  /** The position at which the user stopped last time. */
  saved?: Progress;
  /** Called when a block was found to scroll back to. */
  onRestored: () => void;
}

/** How long scrolling must pause before the position is stored. */
const SAVE_DEBOUNCE = 500;

/**
 * The position is restored again after these times, because late pictures and fonts move the text.
 */
const RESTORE_AGAIN_MS = [250, 900];

const SCROLL_KEYS = ['PageUp', 'PageDown', 'ArrowUp', 'ArrowDown', 'Home', 'End', ' '];

const share = (value: number) => Math.min(Math.max(0, value), 1);

/** Stores the user's position in a chapter, and restores it. */
export function keepPosition(area: HTMLElement, opening: Opening): PositionKeeper {
  const { assetId, onRestored } = opening;
  let { place, saved } = opening;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  const range = () => area.scrollHeight - area.clientHeight;
  const save = () => {
    clearTimeout(waiting);
    const ratio = range() > 0 ? share(area.scrollTop / range()) : 0;
    writeProgress(assetId, place, ratio, anchorOf(area));
  };
  const saveSoon = () => {
    clearTimeout(waiting);
    waiting = setTimeout(save, SAVE_DEBOUNCE);
  };
  const applyRestore = () => {
    if (!saved) return;
    if (saved.a && applyAnchor(area, saved.a)) onRestored();
    else area.scrollTop = share(saved.r) * range();
  };
  // Once the user scrolls, the saved position is no longer restored.
  const giveUp = () => (saved = undefined);
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (SCROLL_KEYS.includes(key)) giveUp();
  };

  const ends = new AbortController();
  const { signal } = ends;
  area.addEventListener('scroll', saveSoon, { signal });
  area.addEventListener('wheel', giveUp, { signal, passive: true });
  area.addEventListener('touchstart', giveUp, { signal, passive: true });
  area.addEventListener('mousedown', giveUp, { signal });
  window.addEventListener('keydown', onKeyDown, { signal });
  window.addEventListener('pagehide', save, { signal });

  applyRestore();
  const again = RESTORE_AGAIN_MS.map((ms) => setTimeout(applyRestore, ms));
  return {
    save,
    follow(next) {
      place = next;
    },
    begin() {
      giveUp();
      area.scrollTop = 0;
      saveSoon();
    },
    end() {
      ends.abort();
      again.forEach(clearTimeout);
      save();
    },
  };
}
