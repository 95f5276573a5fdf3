/** A book or entry pack that is used to answer questions. */
export interface RefBook {
  assetId: string;
  name: string;
  /** The user selected a passage in it. Such a book is for reading and never sent as a whole. */
  isForReading?: boolean;
}

export const MAX_REF_BOOKS = 4;

/** Adds the book, unless the list is full or contains it. */
export function addRefBook(list: readonly RefBook[], book: RefBook): readonly RefBook[] {
  if (list.length >= MAX_REF_BOOKS || hasBook(list, book.assetId)) return list;
  return [...list, book];
}

/** Removes the book if the list contains it; otherwise adds it. */
export const toggleRefBook = (list: readonly RefBook[], book: RefBook): readonly RefBook[] =>
  hasBook(list, book.assetId)
    ? list.filter(({ assetId }) => assetId !== book.assetId)
    : addRefBook(list, book);

export const hasBook = (list: readonly RefBook[], id: string): boolean =>
  list.some(({ assetId }) => assetId === id);
