import { anchorOf, applyAnchor } from './anchor';
import { type ChapterPlace, type Progress, writeProgress } from './progress';

export interface PositionKeeper {
  save: () => void;
  /** Call this when the open chapter has another place in the book. */
  follow: (place: ChapterPlace) => void;
  /** After another chapter has been laid out, or the same was chosen again: at its top. */
  begin: () => void;
  /** While the area still stands in the page. */
  end: () => void;
}

interface Opening {
  assetId: string;
  place: ChapterPlace;
  /** Where the reader was the last time. */
  saved?: Progress;
  /** A block was found to go back to. */
  onRestored: () => void;
}

/** Quiet time after scrolling, before the place is stored. */
const SAVE_DEBOUNCE = 500;

/** Pictures and fonts that come late move the text. */
const RESTORE_AGAIN_MS = [250, 900];

const SCROLL_KEYS = ['PageUp', 'PageDown', 'ArrowUp', 'ArrowDown', 'Home', 'End', ' '];

const share = (value: number) => Math.min(Math.max(0, value), 1);

/** Stores where in a chapter the reader is, and goes back to where they were. */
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
