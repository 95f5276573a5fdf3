/*
 * Answers a user's questions about coins by reading two purses, `COIN` for what can be spent and
 * `EARNED` for earnings, and gives a new account its first coins through `moveCoins`. Both history
 * and totals come from `coin_move`, and the purse filter decides which side a row counts for.
 */
import { operations } from '@vondrel/bridge';
import type { CreditTransaction } from '@vondrel/bridge';
import { pageOf } from '../lists';
import { contentOf, moveCoins, PURSE_TABLES } from '../purses';
import { YUAN_PER_COIN } from '../settlements';
import { answer } from '../subject';
import type { Subject } from '../subject';

const { pay } = operations;

const WELCOME_COINS = 3000;

export const coins: Subject = {
  tables: PURSE_TABLES,

  welcome: ({ db }, accountId) =>
    moveCoins(db, {
      accountId,
      purse: 'COIN',
      transType: 'EARN_RECOGNITION',
      amount: WELCOME_COINS,
      remark: '新账号赠送',
    }),

  answers: [
    answer(pay.balance, ({ db, user }) => {
      const { total } = contentOf(db, user.id, 'COIN');
      return { balance: total, yuanValue: total * YUAN_PER_COIN };
    }),
    answer(pay.creditSummary, ({ db, user }) => {
      // Leaves out `CONSUME_SETTLE`, so payouts don't lower the total: moves of 500, 300 and a
      // payout of -200 give 800, not 600. Without rows `sum` is null, which `coalesce` turns into
      // 0.
      const totalEarned = db
        .prepare<[number], number>(
          `select coalesce(sum(amount), 0) from coin_move
           where accountId = ? and purse = 'EARNED' and transType <> 'CONSUME_SETTLE'`,
        )
        .pluck()
        .get(user.id);
      return { totalEarned };
    }),
    // Without `transTypes` this lists the user's coins, with them the user's earnings.
    answer(pay.transactions, ({ db, input, user }) => {
      const types = input.transTypes?.split(',') ?? [];
      // The types travel as one JSON array, so the same statement fits one type or several. `id`
      // keeps the order stable among moves with equal times.
      const { list, total } = pageOf<CreditTransaction>(
        db,
        input,
        `select transNo, transType, amount, balanceAfter, remark, createTime from coin_move
         where accountId = @accountId and purse = @purse
           and (@types = '[]' or transType in (select value from json_each(@types)))
         order by createTime desc, id desc`,
        {
          accountId: user.id,
          purse: types.length > 0 ? 'EARNED' : 'COIN',
          types: JSON.stringify(types),
        },
      );
      return { records: list, total };
    }),
  ],
};
