/*
 * Turns earned coins into settlement applications in yuan. `applySettlement` checks the balance
 * through `deductionsOf`, stores a row with the amounts from `sumsOf` and takes the coins out of
 * the EARNED purse; `endSettlement` records the outcome and books the coins back when the status
 * is 3. The row keeps `tipPart`, so a refund restores the same split between tips and other
 * earnings. Neither function opens a transaction, so the row and the purse change together only if
 * the caller runs them inside one.
 */
import { randomUUID } from 'node:crypto';
import type { SettleRecord } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { contentOf, moveCoins } from './purses';
import { Refusal } from './subject';
import { localTime } from './times';

export const RULES = {
  minSettleAmount: 10_000,
  maxSettleAmount: 1_000_000,
  taxRate: 0.2,
  serviceFeeRate: 0.1,
};
export const YUAN_PER_COIN = 0.01;

export const SETTLEMENT_TABLES = `
  create table if not exists settlement (
    settleNo text primary key,
    accountId integer not null,
    applyAmount integer not null,
    status integer not null,
    settleAmount real not null,
    taxAmount real not null,
    serviceFeeAmount real not null,
    actualAmount real not null,
    applyTime text not null,
    reviewComment text not null,
    tipPart integer not null
  );`;

/** The tax and the service fee, in coins. Tips are used first, and only they cost a service fee. */
export function deductionsOf(db: Database, accountId: number, amount: number) {
  const { total, tips } = contentOf(db, accountId, 'EARNED');
  // Written as a negation so that NaN is refused too; `amount <= 0` would let it through.
  if (!(amount > 0) || amount > total) throw new Refusal('可结算收益不足');
  // With 10,000 coins asked for and 4,000 tips in the purse, `tipPart` is 4,000, the tax 2,000 and
  // the fee 400.
  const tipPart = Math.min(amount, tips);
  return { tipPart, tax: amount * RULES.taxRate, fee: tipPart * RULES.serviceFeeRate };
}

/** The amounts in yuan, each rounded separately, as the page shows them before the request. */
function sumsOf(amount: number, tipPart: number) {
  const settled = amount * YUAN_PER_COIN;
  const tax = settled * RULES.taxRate;
  const fee = tipPart * YUAN_PER_COIN * RULES.serviceFeeRate;
  const rounded = (yuan: number) => Number(yuan.toFixed(2));
  // The last amount is rounded from the exact parts, so it can differ from the rounded ones
  // subtracted. Two coins that are both tips give 0.02, 0 and 0, but 0.014 becomes 0.01.
  return {
    settleAmount: rounded(settled),
    taxAmount: rounded(tax),
    serviceFeeAmount: rounded(fee),
    actualAmount: rounded(settled - tax - fee),
  };
}

interface Application {
  accountId: number;
  amount: number;
  applyTime?: string;
}

/** The earnings leave the purse now, not when the application is approved. */
export function applySettlement(
  db: Database,
  { accountId, amount, applyTime = localTime() }: Application,
): string {
  // Also serves as the balance check: it throws before anything is written.
  const { tipPart } = deductionsOf(db, accountId, amount);
  const record: SettleRecord = {
    settleNo: randomUUID(),
    applyAmount: amount,
    status: 0,
    ...sumsOf(amount, tipPart),
    applyTime,
    reviewComment: '',
  };
  // No columns are named here, so the values must stay in the column order of `SETTLEMENT_TABLES`.
  db.prepare(
    `insert into settlement values
       (@settleNo, @accountId, @applyAmount, @status, @settleAmount, @taxAmount,
        @serviceFeeAmount, @actualAmount, @applyTime, @reviewComment, @tipPart)`,
  ).run({ ...record, accountId, tipPart });
  moveCoins(db, {
    accountId,
    purse: 'EARNED',
    transType: 'CONSUME_SETTLE',
    amount: -amount,
    tipPart: -tipPart,
    remark: '申请结算',
    createTime: applyTime,
  });
  return record.settleNo;
}

interface Ending {
  status: 1 | 2 | 3;
  reviewComment?: string;
  createTime: string;
}

/** Gives the amount back if the application was rejected. */
export function endSettlement(
  db: Database,
  settleNo: string,
  { status, reviewComment = '', createTime }: Ending,
): void {
  const settled = db
    .prepare<[number, string, string], { accountId: number; applyAmount: number; tipPart: number }>(
      'update settlement set status = ?, reviewComment = ? where settleNo = ? returning *',
    )
    .get(status, reviewComment, settleNo);
  // `returning *` yields the updated row, so an unknown number gives undefined and moves no coins.
  if (!settled || status !== 3) return;
  const { accountId, applyAmount: amount, tipPart } = settled;
  const remark = '结算被驳回，收益退回';
  const transType = 'CONSUME_SETTLE';
  moveCoins(db, { accountId, purse: 'EARNED', transType, amount, tipPart, remark, createTime });
}
