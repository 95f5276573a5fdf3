import type { PackBook } from '@vondrel/bridge';
import { useLayoutEffect, useRef, useState } from 'react';
import { keepPosition, type PositionKeeper } from './keepPosition';
import { type ChapterPlace, placeOfChapter, type Progress, readProgress } from './progress';

interface Opening {
  place: ChapterPlace;
  /** The position at which the user stopped last time. */
  saved?: Progress;
}

/**
 * The open chapter of a book and the position in it. `wanted` is the chapter that the opening page
 * asked for.
 */
export function useChapter(assetId: string, { chapters }: PackBook, wanted: number | undefined) {
  const [opening] = useState(() => openingOf(assetId, chapters, wanted));
  const [visit, setVisit] = useState(opening.place);
  const [isRestored, setRestored] = useState(false);
  const area = useRef<HTMLDivElement>(null);
  const keeper = useRef<PositionKeeper>(null);
  // An update of the book can move chapters or remove them.
  const chapter = Math.min(placeOfChapter(chapters, visit), chapters.length - 1);
  const title = chapters[chapter]?.title;

  useLayoutEffect(() => {
    if (!area.current) return undefined;
    area.current.focus({ preventScroll: true });
    const onRestored = () => setRestored(true);
    keeper.current = keepPosition(area.current, { ...opening, assetId, onRestored });
    return keeper.current.end;
  }, [assetId, opening]);

  const shown = useRef({ visit, chapter, title });
  useLayoutEffect(() => {
    const last = shown.current;
    shown.current = { visit, chapter, title };
    keeper.current?.follow({ ch: chapter, title });
    // It is still the same chapter, so the reading position stays.
    if (visit === last.visit && (chapter === last.chapter || title === last.title)) return;
    keeper.current?.begin();
    // Focuses the text, so that the keys scroll it.
    area.current?.focus({ preventScroll: true });
  }, [visit, chapter, title]);

  const { saved } = opening;
  return {
    area,
    chapter,
    /** The chapter in which the user continues to read. */
    resumed: saved && { chapter: placeOfChapter(chapters, saved), title: saved.title ?? '' },
    isRestored,
    goChapter: (next: number) => {
      if (next !== chapter) keeper.current?.save();
      setVisit(placeAt(chapters, next));
    },
  };
}

const placeAt = (chapters: PackBook['chapters'], ch: number): ChapterPlace => ({
  ch,
  title: chapters[ch]?.title,
});

function openingOf(
  assetId: string,
  chapters: PackBook['chapters'],
  wanted: number | undefined,
): Opening {
  if (wanted !== undefined && chapters[wanted]) return { place: placeAt(chapters, wanted) };
  const saved = readProgress(assetId);
  const place = saved && placeAt(chapters, placeOfChapter(chapters, saved));
  if (!place || !chapters[place.ch]) return { place: placeAt(chapters, 0) };
  return { place, saved: { ...saved, ...place } };
}
