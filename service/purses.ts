import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { Refusal } from './subject';
import { localTime } from './times';

/** Coins to spend, and earnings that can be settled or moved over. */
export type Purse = 'COIN' | 'EARNED';

export interface Move {
  accountId: number;
  purse: Purse;
  transType: string;
  /** Coins; below 0 they leave the purse. */
  amount: number;
  /** How much of it is tips; the rest of the earnings comes from topics. */
  tipPart?: number;
  remark: string;
  createTime?: string;
}

export const PURSE_TABLES = `
  create table if not exists coin_move (
    id integer primary key autoincrement,
    transNo text not null,
    accountId integer not null,
    purse text not null,
    transType text not null,
    amount integer not null,
    tipPart integer not null,
    balanceAfter integer not null,
    remark text not null,
    createTime text not null
  );
  create index if not exists coin_move_of on coin_move (accountId, purse);`;

/** What is in a purse, and how much of it are tips. */
export function contentOf(db: Database, accountId: number, purse: Purse) {
  const sums = db
    .prepare<[number, string], { total: number; tips: number }>(
      `select coalesce(sum(amount), 0) as total, coalesce(sum(tipPart), 0) as tips
       from coin_move where accountId = ? and purse = ?`,
    )
    .get(accountId, purse);
  return sums ?? { total: 0, tips: 0 };
}

/**
 * Every change of a purse goes through this function, which refuses to take out more than there is.
 */
export function moveCoins(db: Database, { tipPart = 0, ...move }: Move): void {
  const { accountId, purse, amount } = move;
  if (!Number.isSafeInteger(amount)) throw new Refusal('数量须为整数');
  const balanceAfter = contentOf(db, accountId, purse).total + amount;
  if (balanceAfter < 0) throw new Refusal(purse === 'COIN' ? 'Vond币余额不足' : '可结算收益不足');
  db.prepare(
    `insert into coin_move
       (transNo, accountId, purse, transType, amount, tipPart, balanceAfter, remark, createTime)
     values
       (@transNo, @accountId, @purse, @transType, @amount, @tipPart, @balanceAfter, @remark,
        @createTime)`,
  ).run({ createTime: localTime(), ...move, tipPart, balanceAfter, transNo: randomUUID() });
}
