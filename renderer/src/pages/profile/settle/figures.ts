import type { SettleBalance } from '@vondrel/bridge';

export const YUAN_PER_COIN = 0.01;
const MIN_SETTLE = 10_000;
const MAX_SETTLE = 1_000_000;
const TAX_RATE = 0.2;
const FEE_RATE = 0.1;

/** The limits and rates for payouts. Amounts are in coins, rates are fractions. */
export function figuresOf(balance: SettleBalance) {
  const { settleBalance = 0, tipBalance = 0, minSettleAmount, maxSettleAmount } = balance;
  const total = settleBalance + tipBalance;
  return {
    total,
    topics: settleBalance,
    tips: tipBalance,
    min: minSettleAmount ?? MIN_SETTLE,
    max: Math.min(maxSettleAmount ?? MAX_SETTLE, total),
    taxRate: balance.taxRate ?? TAX_RATE,
    feeRate: balance.serviceFeeRate ?? FEE_RATE,
    /** The amount that a new application proposes. */
    proposed: Math.min(MIN_SETTLE, total),
    /** Only whole coins can be transferred. */
    transferMax: Math.floor(total),
  };
}

export type Figures = ReturnType<typeof figuresOf>;

/** What reaches the researcher, in yuan. Tips are settled first, and only they cost a fee. */
export function previewOf(amount: number, { tips, taxRate, feeRate }: Figures) {
  const settled = amount * YUAN_PER_COIN;
  const tax = settled * taxRate;
  const fee = Math.min(amount, tips) * YUAN_PER_COIN * feeRate;
  return { settled, tax, fee, paid: settled - tax - fee };
}

export const percent = (rate: number): string => `${(rate * 100).toFixed(0)}%`;
