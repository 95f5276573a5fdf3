import type { TransferResult } from '@vondrel/bridge';
import { dropTry, endTry, keepTry, openTry } from '../../../lib/openTries';
import { isUnanswered, needsLogin } from '../../../lib/serviceFailures';
import {
  arrivalAfter,
  isSameSum,
  lookFor,
  type Seen,
  seenIn,
  type Traces,
} from '../../../lib/traces';

/** The service carries out a `requestNo` only once, so a transfer can safely be repeated. */
interface Transfer extends Seen {
  amount: number;
  requestNo: string;
}

const keyOf = (uid: string) => `transfer ${uid}`;

/** The transfer of this account of which nobody knows yet whether it was carried out. */
export const openTransferOf = (uid: string) => openTry<Transfer>(keyOf(uid));

/**
 * Turns earnings into coins, which can't be undone. If an earlier transfer is still open, this
 * repeats that one instead, and ignores `amount`. Resolves to undefined if the earlier one was
 * carried out, but the service doesn't give its figures.
 */
export async function transfer(uid: string, amount: number): Promise<TransferResult | undefined> {
  const key = keyOf(uid);
  const open = openTransferOf(uid);
  const next: Transfer = open ?? {
    ...(await readPayments(amount).then(seenIn, goOnWithout)),
    amount,
    requestNo: genTransferRequestNo(),
  };
  if (!open) await keepTry(key, next);
  const sentAt = Date.now();
  try {
    const result = await desk.pay.transferSettleToBalance(next.amount, next.requestNo);
    endTry(key);
    return result;
  } catch (failure) {
    if (isUnanswered(failure)) {
      await keepTry(key, { ...next, until: arrivalAfter(sentAt) }).catch(() => {});
      throw failure;
    }
    // A refused repeat says nothing about the first request.
    if (open && (await wasCarriedOut(open))) {
      endTry(key);
      return undefined;
    }
    dropTry(key);
    throw failure;
  }
}

/**
 * The lists are only needed after a refused repeat, so unreadable ones don't stop the transfer. But
 * without a login somebody else may sign in before it is sent.
 */
function goOnWithout(failure: unknown): Seen {
  if (needsLogin(failure)) throw failure;
  return {};
}

/** Payouts leave the same entry among the earnings as transfers, and one in their own history. */
async function readPayments(amount: number): Promise<Traces> {
  const [{ records }, { list }] = await Promise.all([
    desk.pay.transactions(1, 20, 'CONSUME_SETTLE'),
    desk.profile.settleHistory(1, 20),
  ]);
  return [
    // A rejected payout comes back as an amount above 0.
    records.map(({ transNo, amount: moved }) =>
      (moved ?? 0) <= 0 && isSameSum(amount, moved) ? transNo : undefined,
    ),
    list.map(({ settleNo, applyAmount }) =>
      isSameSum(amount, applyAmount) ? settleNo : undefined,
    ),
  ];
}

async function wasCarriedOut(open: Transfer): Promise<boolean> {
  const { wasDone } = await lookFor(
    open,
    () => readPayments(open.amount),
    ([moved = 0, paidOut = 0]) => moved > paidOut,
  );
  return wasDone;
}

const SIGNS = '0123456789abcdefghijklmnopqrstuvwxyz';

function genTransferRequestNo(): string {
  const random = crypto.getRandomValues(new Uint8Array(8));
  return Date.now() + Array.from(random, (value) => SIGNS[value % SIGNS.length]).join('');
}
