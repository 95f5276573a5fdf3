import type { DataTable } from '../spec/specTable';

const MOST_COLUMNS = 12;

/**
 * Turns a long table on its side, so that each series is a row, and breaks it into pieces that fit
 * on a page.
 */
export function tablesForPaper({ head, rows }: DataTable): DataTable[] {
  if (rows.length < head.length) return [{ head, rows }];
  const [corner = '', ...series] = head;
  const pieces = Math.ceil(rows.length / MOST_COLUMNS);
  const size = Math.ceil(rows.length / pieces);
  return Array.from({ length: pieces }, (_, i) => {
    const points = rows.slice(i * size, (i + 1) * size);
    const column = (place: number) => points.map((point) => point[place] ?? '');
    return {
      head: [corner, ...column(0)],
      rows: series.map((name, place) => [name, ...column(place + 1)]),
    };
  });
}
