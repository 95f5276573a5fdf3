export const PAGE_SIZES = [20, 50, 100] as const;

export const pageCountOf = (rows: number, pageSize: number): number =>
  Math.max(1, Math.ceil(rows / pageSize));

/** The rows of a page, or of the last page if there are fewer pages now. */
export function pageOf<Row>(rows: readonly Row[], wanted: number, pageSize: number) {
  const page = Math.min(wanted, pageCountOf(rows.length, pageSize));
  return { page, shown: rows.slice((page - 1) * pageSize, page * pageSize) };
}

/** The page numbers to show; null marks a gap. */
export function pageNumbers(page: number, pageCount: number): (number | null)[] {
  const every = Array.from({ length: pageCount }, (_, index) => index + 1);
  if (pageCount <= 7) return every;
  const shown = every.filter(
    (number) => number === 1 || number === pageCount || Math.abs(number - page) <= 1,
  );
  return shown.flatMap((number, index) =>
    number - (shown[index - 1] ?? 0) > 1 ? [null, number] : [number],
  );
}

/** Reads the page number that the user typed. Undefined if it is not a number. */
export function jumpTarget(entry: string, pageCount: number): number | undefined {
  // Chinese input methods may write digits in full width.
  const wanted = entry.trim() === '' ? Number.NaN : Number(entry.normalize('NFKC'));
  if (Number.isNaN(wanted)) return undefined;
  return Math.min(Math.max(Math.floor(wanted), 1), pageCount);
}
