import { getDb } from './connection';

/**
 * Makes a change that returns its row. `get` would end the statement at that row and not hear that
 * the change could not be written, because the disk is full for instance.
 */
export const changedRow = <Row>(sql: string, ...values: unknown[]): Row | undefined =>
  getDb()
    .prepare<unknown[], Row>(sql)
    .all(...values)[0];
