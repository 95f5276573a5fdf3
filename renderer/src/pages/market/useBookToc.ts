import { useOnline } from '../../app';

interface Toc {
  chapterCount?: number;
  chapters: readonly { no: number | string; title: string; sectionCount: number }[];
}

/**
 * The chapters of a book: from its pack on this computer, else from the service. Null if it has
 * none. Tries again once if the first request fails or returns nothing.
 */
export const useBookToc = (assetId: string) =>
  useOnline(async () => (await readToc(assetId).catch(() => null)) ?? readToc(assetId), [assetId]);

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
