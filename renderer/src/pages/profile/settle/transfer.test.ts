import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakePage } from '../../../lib/fakePage';
import { openTransferOf, transfer } from './transfer';

/** The outcome of each request, in order: an answer, or a failure with this code. */
let fates: ('answered' | 'refused' | 'unanswered' | 'login')[];
let sent: [amount: number, requestNo: string][];

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  fakePage({
    'pay.transferSettleToBalance': (amount: number, requestNo: string) => {
      sent.push([amount, requestNo]);
      const fate = fates.shift();
      if (fate === 'answered') return Promise.resolve({ transferredAmount: amount });
      return Promise.reject(Object.assign(new Error(fate), { failureCode: fate }));
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function press(uid: string, amount: number): Promise<void> {
  await transfer(uid, amount).catch(() => {});
  await vi.advanceTimersByTimeAsync(1000);
}

test('repeats an open transfer with the same number until the service has answered', async () => {
  fates = ['unanswered', 'login', 'answered', 'answered'];
  for (const amount of [2000, 500, 500, 500]) await press('1', amount);
  expect(sent.map(([amount]) => amount)).toEqual([2000, 2000, 2000, 500]);
  expect(new Set(sent.map(([, requestNo]) => requestNo)).size).toBe(2);
  expect(openTransferOf('1')).toBeUndefined();
});

test('a refusal ends a transfer, and accounts never share an open one', async () => {
  fates = ['refused', 'unanswered', 'answered'];
  await press('1', 2000);
  await press('1', 700);
  await press('2', 300);
  expect(sent.map(([amount]) => amount)).toEqual([2000, 700, 300]);
  expect(openTransferOf('1')?.amount).toBe(700);
});
