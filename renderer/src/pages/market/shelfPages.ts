export function totalPagesOf(total: number, pageSize: number): number {
  const pages = Math.ceil(total / pageSize);
  return Number.isFinite(pages) && pages > 0 ? pages : 1;
}

/** The page numbers that the pager shows, with the current page in the middle if possible. */
export function pageWindow(page: number, totalPages: number, size = 7): number[] {
  const count = Math.min(totalPages, size);
  const first = Math.min(Math.max(1, page - Math.floor(size / 2)), totalPages - count + 1);
  return Array.from({ length: count }, (_, place) => first + place);
}
