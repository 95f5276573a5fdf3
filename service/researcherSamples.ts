/*
 * Fills the purse of a sample researcher with a dated history of topics, tips, reversals and
 * settlements. `addEarnings` works from the oldest entry to the newest, then measures the purse
 * and adds two last earnings that bring it to fixed amounts.
 */
import type { Database } from 'better-sqlite3';
import { contentOf, moveCoins } from './purses';
import type { Move } from './purses';
import { applySettlement, endSettlement } from './settlements';
import { daysAgo } from './times';

const TOPICS = [
  '命宫天机巨门，适合做研究吗',
  '流年化忌入财帛，要注意什么',
  '庚金生于申月，用神怎么取',
  '夫妻宫空宫借星怎么看',
  '大限走到迁移宫，该不该换城市',
];
const COINS = { topic: [1500, 2400, 900, 3000, 1800], tip: [500, 250, 800, 1000, 300] };
const LEFT = { topic: 20_000, tip: 5000 };

/**
 * Adds a year of earnings and settlements. Together with the earnings from the sample topics, the
 * amounts in `LEFT` remain in the purse.
 */
export function addEarnings(db: Database, accountId: number): void {
  // `moveCoins` derives each balance from the rows already inserted and not from `createTime`, so
  // the calls below must stay in order of date.
  const move = (
    transType: string,
    days: number,
    part: Pick<Move, 'amount' | 'remark' | 'tipPart'>,
  ) => moveCoins(db, { accountId, purse: 'EARNED', transType, createTime: daysAgo(days), ...part });
  const earn = (kind: keyof typeof COINS, amount: number, days: number, remark: string) =>
    kind === 'tip'
      ? move('EARN_TIP', days, { amount, tipPart: amount, remark })
      : move('EARN_CONSULT', days, { amount, remark });
  const answers = (count: number, days: number) => {
    // Every third entry is a tip, and entries are five days apart. With `answers(15, 360)`, n = 2
    // gives a tip of 800 coins 350 days ago, and the last entry falls 290 days ago, before the
    // settlement at 280.
    for (let n = 0; n < count; n++) {
      const kind = n % 3 === 2 ? 'tip' : 'topic';
      earn(kind, COINS[kind][n % 5]!, days - n * 5, TOPICS[n % 5]!);
    }
  };
  const settle = (amount: number, days: number) =>
    applySettlement(db, { accountId, amount, applyTime: daysAgo(days) });

  answers(15, 360);
  endSettlement(db, settle(12_000, 280), { status: 2, createTime: daysAgo(276) });
  move('REVERSE_CONSULT', 270, { amount: -900, remark: '话题申诉成立' });
  answers(12, 260);
  endSettlement(db, settle(20_000, 190), {
    status: 3,
    reviewComment: '支付宝实名与账号不一致，请更换后重新申请',
    createTime: daysAgo(188),
  });
  move('REVERSE_TIP', 180, { amount: -250, tipPart: -250, remark: '感谢被撤回' });
  endSettlement(db, settle(15_000, 60), { status: 1, createTime: daysAgo(58) });
  answers(5, 55);
  settle(10_000, 20);
  earn('topic', 3000, 18, TOPICS[0]!);
  earn('tip', 1500, 15, TOPICS[1]!);
  // Topics are the total less the tips. If they hold 16,000, the next line adds 4000 to reach
  // 20,000; that entry has no tip part, so `tips` still holds for the line after it.
  const { total, tips } = contentOf(db, accountId, 'EARNED');
  earn('topic', LEFT.topic - (total - tips), 12, TOPICS[2]!);
  earn('tip', LEFT.tip - tips, 9, TOPICS[3]!);
}
