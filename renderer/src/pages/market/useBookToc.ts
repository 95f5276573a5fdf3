import { useEffect, useState } from 'react';

interface Toc {
  chapterCount: number;
  chapters: readonly { no: number; title: string; sectionCount: number }[];
}

/** Undefined until it is read. `toc` is null if the book has no chapters. */
type Answer = { toc: Toc | null; failed?: boolean } | undefined;

/** The chapters of a book: from its pack on this computer, else from the service. */
export function useBookToc(assetId: string) {
  const [tries, setTries] = useState(0);
  const [answer, setAnswer] = useState<Answer>();
  useEffect(() => {
    let isOpen = true;
    void readTwice(assetId).then((read) => {
      if (isOpen) setAnswer(read);
    });
    return () => {
      isOpen = false;
    };
  }, [assetId, tries]);
  const retry = () => {
    setAnswer(undefined);
    setTries(tries + 1);
  };
  return { answer, retry };
}

/** Tries again once if the first request fails or returns nothing. */
async function readTwice(assetId: string): Promise<Answer> {
  const toc = await readToc(assetId).catch(() => null);
  if (toc) return { toc };
  return readToc(assetId).then(
    (second) => ({ toc: second }),
    () => ({ toc: null, failed: true }),
  );
}

async function readToc(assetId: string): Promise<Toc | null> {
  const book = await desk.pack.book(assetId).catch(() => null);
  if (book && book.chapters.length > 0) {
    const chapters = book.chapters.map(({ no, title = '', sections }, place) => ({
      no: no ?? place + 1,
      title,
      sectionCount: sections?.length ?? 0,
    }));
    return { chapterCount: chapters.length, chapters };
  }
  const toc = await desk.pay.assetBookToc(assetId);
  return toc?.chapters?.length ? toc : null;
}
