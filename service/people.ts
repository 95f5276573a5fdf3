/*
 * Creates accounts, finds them by phone number and masks such numbers. A new account gets a random
 * id of eight digits, is stored and is then passed to `welcome` by its id.
 */
import { randomInt } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import type { Account, State } from './subject';
import { localTime } from './times';

/** The phone number of a sample researcher who is certified and has earnings to settle. */
export const RESEARCHER = '13900000000';

export function accountOf(db: Database, phone: string): Account | undefined {
  return db.prepare<[string], Account>('select * from account where phone = ?').get(phone);
}

/**
 * A missing nickname is made from the last four digits, so 13900000000 becomes 研习者0000.
 */
export function addAccount(
  { db, welcome }: State,
  {
    phone,
    nickname = `研习者${phone.slice(-4)}`,
    certLevel = '',
  }: Partial<Account> & { phone: string },
): Account {
  const account: Account = {
    id: randomInt(10_000_000, 100_000_000),
    phone,
    nickname,
    avatarUrl: '',
    certLevel,
  };
  db.prepare(
    `insert into account (id, phone, nickname, certLevel, createTime)
     values (@id, @phone, @nickname, @certLevel, @createTime)`,
  ).run({ ...account, createTime: localTime() });
  // Runs after the insert, so that the account exists when its id is used.
  welcome(account.id);
  return account;
}

/**
 * 13900000000 becomes 139****0000.
 */
export const maskedPhone = (phone: string) => `${phone.slice(0, 3)}****${phone.slice(-4)}`;
