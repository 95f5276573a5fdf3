import type { Database } from 'better-sqlite3';

interface PageInput {
  page?: number | string;
  pageSize?: number | string;
}

/** One page of the rows of a query, and the number of all its rows. */
export function pageOf<Row>(
  db: Database,
  { page = 1, pageSize = 20 }: PageInput,
  select: string,
  values: Record<string, unknown>,
): { list: Row[]; total: number } {
  const size = Math.min(Math.max(1, Number(pageSize) || 20), 1000);
  const offset = (Math.max(1, Number(page) || 1) - 1) * size;
  const list = db
    .prepare<Record<string, unknown>, Row>(`${select} limit @size offset @offset`)
    .all({ ...values, size, offset });
  const total = db
    .prepare<Record<string, unknown>, number>(`select count(*) from (${select})`)
    .pluck()
    .get(values);
  return { list, total: total ?? 0 };
}
