import type { PackBook } from '@vondrel/bridge';
import { useLayoutEffect, useRef, useState } from 'react';
import { keepPosition, type PositionKeeper } from './keepPosition';
import { type Progress, readProgress } from './progress';

interface Resumed {
  chapter: number;
  title: string;
}

interface Opening {
  chapter: number;
  /** Where the reader was the last time. */
  saved?: Progress;
  resumed?: Resumed;
}

/** Which chapter of a book is read, and where in it. `wanted` is where the reader was sent to. */
export function useChapter(assetId: string, { chapters }: PackBook, wanted: number | undefined) {
  const [opening] = useState(() => openingOf(assetId, chapters, wanted));
  const [visit, setVisit] = useState<{ chapter: number }>(opening);
  const [isRestored, setRestored] = useState(false);
  const area = useRef<HTMLDivElement>(null);
  const keeper = useRef<PositionKeeper>(null);
  // An update can take chapters away.
  const chapter = Math.min(visit.chapter, chapters.length - 1);

  useLayoutEffect(() => {
    if (!area.current) return undefined;
    area.current.focus({ preventScroll: true });
    const onRestored = () => setRestored(true);
    keeper.current = keepPosition(area.current, { ...opening, assetId, onRestored });
    return keeper.current.end;
  }, [assetId, opening]);

  const isOpening = visit === opening && chapter === opening.chapter;
  useLayoutEffect(() => {
    if (isOpening) return;
    keeper.current?.begin(chapter);
    // The keys that scroll go on from here.
    area.current?.focus({ preventScroll: true });
  }, [visit, chapter, isOpening]);

  return {
    area,
    chapter,
    resumed: opening.resumed,
    isRestored,
    goChapter: (next: number) => {
      if (next !== chapter) keeper.current?.save();
      setVisit({ chapter: next });
    },
  };
}

function openingOf(
  assetId: string,
  chapters: PackBook['chapters'],
  wanted: number | undefined,
): Opening {
  if (wanted !== undefined && chapters[wanted]) return { chapter: wanted };
  const saved = readProgress(assetId);
  const known = saved && chapters[saved.ch];
  if (!known) return { chapter: 0 };
  return { chapter: saved.ch, saved, resumed: { chapter: saved.ch, title: known.title ?? '' } };
}
