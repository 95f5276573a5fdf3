/** A book or entry pack that questions draw on. */
export interface RefBook {
  assetId: string;
  name: string;
  /** The user selected a passage in it. Such a book is for reading and never sent as a whole. */
  isForReading?: boolean;
}

export const MAX_REF_BOOKS = 4;

/** The list with the book; unchanged when it is full or has it. */
export function addRefBook(list: readonly RefBook[], book: RefBook): readonly RefBook[] {
  if (list.length >= MAX_REF_BOOKS || hasBook(list, book.assetId)) return list;
  return [...list, book];
}

/** Takes the book away when the list has it. */
export const toggleRefBook = (list: readonly RefBook[], book: RefBook): readonly RefBook[] =>
  hasBook(list, book.assetId)
    ? list.filter(({ assetId }) => assetId !== book.assetId)
    : addRefBook(list, book);

export const hasBook = (list: readonly RefBook[], id: string): boolean =>
  list.some(({ assetId }) => assetId === id);
