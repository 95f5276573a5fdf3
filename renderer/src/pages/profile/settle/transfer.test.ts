import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakePage } from '../../../lib/fakePage';
import { setKept } from '../../../lib/kept';
import { openTransferOf, transfer } from './transfer';

/** What happens to each request, in order. `lost`: it is carried out, but its answer is lost. */
let fates: ('answered' | 'lost' | 'unanswered' | 'fetch failed' | 'refused' | 'login')[];
let sent: [amount: number, requestNo: string][];
/** The entries of the service; null is a reply without the list. */
let moves: { transNo: string; amount: number }[] | null;
let payouts: { settleNo: string; applyAmount: number }[];
let isSignedOut: boolean;

const failed = (fate?: string) => {
  const failureCode = fate === 'fetch failed' ? 'unanswered' : fate;
  return Promise.reject(Object.assign(new Error(fate), { failureCode }));
};

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  moves = [{ transNo: 'earlier', amount: -2000 }];
  payouts = [];
  isSignedOut = false;
  fakePage({
    'pay.transactions': () =>
      isSignedOut ? failed('login') : Promise.resolve({ records: [...(moves ?? [])] }),
    'profile.settleHistory': () => Promise.resolve({ list: [...payouts] }),
    'pay.transferSettleToBalance': (amount: number, requestNo: string) => {
      sent.push([amount, requestNo]);
      const fate = fates.shift();
      if (fate === 'answered' || fate === 'lost')
        moves?.push({ transNo: requestNo, amount: -amount });
      if (fate === 'answered') return Promise.resolve({ transferredAmount: amount });
      return failed(fate === 'lost' ? 'unanswered' : fate);
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Resolves to the reason of a failure. */
async function press(uid: string, amount: number): Promise<string> {
  const reason = transfer(uid, amount).then(
    () => '',
    (failure: Error) => failure.message,
  );
  await vi.advanceTimersByTimeAsync(30_000);
  return reason;
}

test('repeats an open transfer with the same number until the service has answered', async () => {
  fates = ['unanswered', 'unanswered', 'answered', 'answered'];
  for (const amount of [2000, 2000, 2000, 500]) await press('1', amount);
  expect(sent.map(([amount]) => amount)).toEqual([2000, 2000, 2000, 500]);
  expect(new Set(sent.map(([, requestNo]) => requestNo)).size).toBe(2);
  expect(openTransferOf('1')).toBeUndefined();
});

// The user has typed another amount after the answer was lost. Nothing may be moved twice.
test.each([
  ['arrived', 'lost', [2000], undefined],
  ['never arrived', 'unanswered', [2000, 500], undefined],
  ['may have arrived', 'lost', [2000], 2000],
] as const)('another amount while the last transfer %s', async (_, fate, amounts, open) => {
  fates = [fate, 'answered'];
  await press('1', 2000);
  if (open) moves = null;
  expect(await press('1', 500)).toBe(open ? '没有查到上一次是否成功，请稍后重试' : '');
  expect(sent.map(([amount]) => amount)).toEqual(amounts);
  expect(openTransferOf('1')?.amount).toBe(open);
});

test('a repeat that fails at once leaves the first request its time', async () => {
  fates = ['fetch failed', 'unanswered', 'answered'];
  setTimeout(() => moves?.push({ transNo: 'late', amount: -2000 }), 7000);
  for (const amount of [2000, 2000]) await transfer('1', amount).catch(() => {});
  await press('1', 500);
  expect(sent.map(([amount]) => amount)).toEqual([2000, 2000]);
});

test('a second press while the first transfer runs moves nothing more', async () => {
  fates = ['answered', 'answered'];
  await Promise.all([press('1', 2000), press('1', 500)]);
  expect(sent.map(([amount]) => amount)).toEqual([2000]);
});

test('a refusal ends a transfer, and accounts never share an open one', async () => {
  fates = ['refused', 'unanswered', 'answered'];
  await press('1', 2000);
  await press('1', 700);
  await press('2', 300);
  expect(sent.map(([amount]) => amount)).toEqual([2000, 700, 300]);
  expect(openTransferOf('1')?.amount).toBe(700);
});

test('after a refused repeat, the earnings tell whether the first one succeeded', async () => {
  fates = ['lost', 'refused'];
  await press('1', 2000);
  const filled = moves;
  moves = null;
  expect(await press('1', 2000)).toContain('没有查到');
  expect(openTransferOf('1')?.amount).toBe(2000);
  moves = filled;
  fates = ['refused'];
  expect(await press('1', 2000)).toBe('');
  expect(openTransferOf('1')).toBeUndefined();
});

test('nothing is sent if the login has ended while the lists are read', async () => {
  fates = ['answered'];
  isSignedOut = true;
  expect(await press('1', 2000)).toBe('login');
  expect(sent).toEqual([]);
  expect(openTransferOf('1')).toBeUndefined();
});

test('the rest can be moved if the first request never arrived', async () => {
  fates = ['unanswered', 'refused', 'answered'];
  await press('1', 2000);
  // A payout of the same amount looks like the transfer.
  moves?.push({ transNo: 'payout', amount: -2000 });
  payouts.push({ settleNo: 'payout', applyAmount: 2000 });
  expect(await press('1', 2000)).toBe('refused');
  expect(await press('1', 100)).toBe('');
  expect(sent.map(([amount]) => amount)).toEqual([2000, 2000, 100]);
});

test('repeats a transfer that was stored before 1.0.0', async () => {
  setKept({ 'unanswered:transfer 1': JSON.stringify({ amount: 700, requestNo: 'n1' }) });
  fates = ['refused', 'answered'];
  expect(await press('1', 700)).toBe('refused');
  expect(await press('1', 50)).toBe('');
  expect(sent.map(([amount]) => amount)).toEqual([700, 50]);
});
