import { getDb } from './connection';

/**
 * Runs a change that returns its row. The driver's `get` would stop at that row and miss an error
 * that comes after it, such as a full disk.
 */
export const changedRow = <Row>(sql: string, ...values: unknown[]): Row | undefined =>
  getDb()
    .prepare<unknown[], Row>(sql)
    .all(...values)[0];
