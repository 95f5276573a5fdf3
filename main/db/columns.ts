import type { SCHEMA_TABLES } from './schema';

/** The tables, read from the schema. */
export type TableName = NamesIn<typeof SCHEMA_TABLES>;

type NamesIn<Schema extends string> = Schema extends `${string} exists ${infer Name} (${infer Rest}`
  ? Name | NamesIn<Rest>
  : never;

/**
 * The columns of a table, read from the schema, so that a field without a column doesn't compile.
 */
export type ColumnOf<Table extends string> =
  typeof SCHEMA_TABLES extends `${string}exists ${Table} (${infer Body}\n);${string}`
    ? FirstWords<Body>
    : never;

type FirstWords<Lines extends string> = Lines extends `${string}\n  ${infer Word} ${infer Rest}`
  ? Word | FirstWords<Rest>
  : never;

/** What follows `insert`, for rows whose fields have the names of the columns. */
export function into<Table extends string>(
  table: Table,
  columns: readonly ColumnOf<Table>[],
): string {
  const values = columns.map((column) => `@${column}`);
  return `into ${table} (${columns.join(', ')}) values (${values.join(', ')})`;
}

/** What follows `set` in an `update`, for such rows. */
export const assigned = (columns: readonly string[]): string =>
  columns.map((column) => `${column} = @${column}`).join(', ');
