/*
 * Shows researchers what they have earned and lets it leave the `EARNED` purse in two ways. A
 * settlement needs a bound Alipay account, an amount within `RULES` and a code sent by phone. A
 * transfer moves the earnings into the user's own `COIN` purse after deductions and stores its
 * result under the client's `requestNo`, so that a repeated request gets the stored result.
 */
import { operations } from '@vondrel/bridge';
import type { AlipayBinding, SettleRecord, TransferResult } from '@vondrel/bridge';
import { pageOf } from '../lists';
import { accountOf, RESEARCHER } from '../people';
import { contentOf, moveCoins } from '../purses';
import { addEarnings } from '../researcherSamples';
import {
  applySettlement,
  deductionsOf,
  RULES,
  SETTLEMENT_TABLES,
  YUAN_PER_COIN,
} from '../settlements';
import { answer, Refusal } from '../subject';
import type { Subject } from '../subject';
import { notify } from './messages';

const { pay, profile } = operations;

/**
 * Serves both to show the binding and to check, before a settlement, that there is one.
 */
const BINDING = 'select alipayAccount, realName, isVerified from alipay where accountId = ?';

/** The earnings of researchers, and how they are paid out. */
export const earnings: Subject = {
  tables: `
    ${SETTLEMENT_TABLES}
    create table if not exists alipay (
      accountId integer primary key,
      alipayAccount text not null,
      realName text not null,
      isVerified integer not null
    );
    create table if not exists transfer (
      requestNo text not null,
      accountId integer not null,
      result text not null,
      primary key (accountId, requestNo)
    );`,

  samples({ db }) {
    const researcher = accountOf(db, RESEARCHER);
    if (!researcher) return;
    addEarnings(db, researcher.id);
    db.prepare('insert into alipay values (?, ?, ?, 1)').run(researcher.id, '13812345678', '张三');
  },

  answers: [
    answer(profile.settleBalance, ({ db, user }) => {
      // `total` includes the tips, so they are subtracted to show the two apart. With a total of
      // 1000 and tips of 200, `settleBalance` is 800 and `tipBalance` 200, while `approxYuan` is
      // worked out from all 1000.
      const { total, tips } = contentOf(db, user.id, 'EARNED');
      return {
        settleBalance: total - tips,
        tipBalance: tips,
        approxYuan: total * YUAN_PER_COIN,
        ...RULES,
      };
    }),
    answer(profile.settleHistory, ({ db, input, user }) =>
      pageOf<SettleRecord>(
        db,
        input,
        'select * from settlement where accountId = @accountId order by applyTime desc',
        { accountId: user.id },
      ),
    ),
    answer(profile.sendSettlementVcode, ({ codes, user }) => codes.send(user.phone)),
    answer(profile.settleApply, ({ db, codes, input, user }) => {
      const amount = Number(input.amount);
      if (!db.prepare(BINDING).get(user.id)) throw new Refusal('请先绑定支付宝');
      // Both limits are inclusive: an amount equal to the minimum or the maximum is accepted.
      if (amount < RULES.minSettleAmount) throw new Refusal('未达到最低结算门槛');
      if (amount > RULES.maxSettleAmount) throw new Refusal('超过单笔结算上限');
      applySettlement(db, { accountId: user.id, amount });
      // Checked last, so that the code stays valid if the application is refused for another
      // reason.
      codes.take(user.phone, input.verifyNo, input.vcode);
      notify(db, user.id, {
        msgType: 3,
        msgTypeDesc: '结算',
        title: '结算申请已提交',
        content: `${amount} Vond币的结算申请正在审核。`,
      });
    }),
    answer(
      profile.alipayInfo,
      ({ db, user }) => db.prepare<[number], AlipayBinding>(BINDING).get(user.id) ?? null,
    ),
    answer(profile.alipayBind, ({ db, input, user }) => {
      const { alipayAccount, realName } = input;
      if (!/^(1\d{10}|[^@\s]+@[^@\s]+)$/.test(alipayAccount)) {
        throw new Refusal('支付宝账号须为手机号或邮箱');
      }
      // `accountId` is the primary key, so binding again replaces the earlier Alipay account
      // instead of adding a second one.
      db.prepare('insert or replace into alipay values (?, ?, ?, 1)').run(
        user.id,
        alipayAccount,
        realName,
      );
    }),
    answer(pay.transferSettleToBalance, ({ db, input, user }): TransferResult => {
      const { requestNo } = input;
      // Looks for the number within this account only, so equal numbers from two users don't
      // collide. A known request returns here, before any coins move.
      const known = db
        .prepare<[number, string], string>(
          'select result from transfer where accountId = ? and requestNo = ?',
        )
        .pluck()
        .get(user.id, requestNo);
      if (known) return JSON.parse(known) as TransferResult;

      const accountId = user.id;
      const amount = Number(input.amount);
      const { tipPart, ...deductions } = deductionsOf(db, accountId, amount);
      // Rounds each deduction before subtracting, so that the parts add up to the amount exactly.
      // For an amount of 100 with a tax of 3.4 and a fee of 5.6, these become 3 and 6, and 91
      // coins reach the balance.
      const [tax, fee] = [Math.round(deductions.tax), Math.round(deductions.fee)];
      const remark = '收益转入Vond币余额';
      // The full amount leaves the earnings, with the share that comes from tips given in
      // `tipPart`. The next move adds only what remains after the deductions.
      moveCoins(db, {
        accountId,
        purse: 'EARNED',
        transType: 'CONSUME_SETTLE',
        amount: -amount,
        tipPart: -tipPart,
        remark,
      });
      moveCoins(db, {
        accountId,
        purse: 'COIN',
        transType: 'EARN_CONSULT',
        amount: amount - tax - fee,
        remark,
      });
      notify(db, accountId, {
        msgType: 10,
        msgTypeDesc: 'Vond币变动',
        title: `收益转入余额 ${amount - tax - fee} Vond币`,
        content: `${amount} Vond币收益扣除税费后已放入余额。`,
      });
      // Read after both moves, so the result holds the new balances.
      const left = contentOf(db, accountId, 'EARNED');
      const result: TransferResult = {
        transferredAmount: amount - tax - fee,
        taxAmount: tax,
        serviceFeeAmount: fee,
        balance: contentOf(db, accountId, 'COIN').total,
        settleBalance: left.total - left.tips,
        tipBalance: left.tips,
      };
      // A repeated request gets exactly this text back, even if the balances have changed in the
      // meantime.
      db.prepare('insert into transfer values (?, ?, ?)').run(
        requestNo,
        accountId,
        JSON.stringify(result),
      );
      return result;
    }),
  ],
};
