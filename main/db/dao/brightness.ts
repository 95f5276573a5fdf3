/*
 * Reads the rows of `star_miaowang_table` and saves them by star code, with one column for each
 * branch.
 */
import type { MiaoWangBranch, MiaoWangInput, MiaoWangRow } from '@vondrel/bridge';
import { into } from '../columns';
import { getDb } from '../connection';

/**
 * These names serve both as columns in the SQL and as fields of the rows that are bound to it.
 */
export const BRANCHES = 'zi chou yin mao chen si wu wei shen you xu hai'.split(
  ' ',
) as MiaoWangBranch[];

export function getMiaoWangTable(): MiaoWangRow[] {
  return getDb()
    .prepare<[], MiaoWangRow>('select * from star_miaowang_table order by starCode')
    .all();
}

/** Saves all stars or, if one fails, none. */
export function upsertMiaoWangRows(rows: readonly MiaoWangInput[]): void {
  const db = getDb();
  // A star that already has a row is overwritten in place.
  const upsert = db.prepare(
    `insert ${into('star_miaowang_table', ['starCode', ...BRANCHES])}
     on conflict(starCode) do update set
       ${BRANCHES.map((branch) => `${branch} = excluded.${branch}`).join(', ')}`,
  );
  db.transaction(() => rows.forEach((row) => upsert.run(row)))();
}

export const brightnessHandlers = { getMiaoWangTable, upsertMiaoWangRows };
