import type { Desk, TransferResult } from '@vondrel/bridge';
import { oneRun } from '../../../lib/oneRun';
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
  /** Only its number is noted so far. */
  isUnsent?: true;
}

const keyOf = (uid: string) => `transfer ${uid}`;

/** The transfer of this account of which nobody knows yet whether it was carried out. */
export function openTransferOf(uid: string): Transfer | undefined {
  const noted = openTry<Transfer>(keyOf(uid));
  return noted?.isUnsent ? undefined : noted;
}

export interface Transferred {
  /** What was moved: the transfer that was asked for, or the one that was still open. */
  transfer: Transfer;
  /** Missing if an open one had been carried out, because its figures are lost. */
  result?: TransferResult;
}

/** Turns earnings into coins, which can't be undone. Never moves more than one sum. */
export const transfer = (uid: string, amount: number): Promise<Transferred> =>
  oneRun(keyOf(uid), () => moveOnce(uid, amount));

/**
 * An open transfer of the same amount is sent again. For another amount it must be known first
 * whether the open one was carried out: if so, this one isn't sent.
 */
async function moveOnce(uid: string, amount: number): Promise<Transferred> {
  const key = keyOf(uid);
  const own = desk.as(uid);
  let open = openTransferOf(uid);
  if (open && open.amount !== amount) {
    if (await wasCarriedOut(own, open)) {
      if (!open.before) throw new Error('「收益明细」里有同样数量的一笔，但不能确定是哪一次的');
      endTry(key);
      return { transfer: open };
    }
    open = undefined;
  }
  const next = open ?? (await beginTransfer(own, key, amount));
  const sentAt = Date.now();
  try {
    const result = await own.pay.transferSettleToBalance(next.amount, next.requestNo);
    endTry(key);
    return { transfer: next, result };
  } catch (failure) {
    if (isUnanswered(failure)) {
      // An earlier try of the same transfer may still be on its way.
      const until = Math.max(open?.until ?? 0, arrivalAfter(sentAt, failure));
      await keepTry(key, { ...next, until }).catch(() => {});
      throw failure;
    }
    // A refused repeat says nothing about the first request.
    if (open && (await wasCarriedOut(own, open))) {
      endTry(key);
      return { transfer: open };
    }
    dropTry(key);
    throw failure;
  }
}

/**
 * Notes the number of a new transfer before anything else. If the page loads anew meanwhile, the next
 * try has the same one.
 */
async function beginTransfer(own: Desk, key: string, amount: number): Promise<Transfer> {
  const noted = openTry<Transfer>(key);
  const requestNo = noted?.amount === amount ? noted.requestNo : genTransferRequestNo();
  const begun = { amount, requestNo };
  await keepTry(key, { ...begun, isUnsent: true });
  try {
    const next = { ...begun, ...(await readPayments(own, amount).then(seenIn, goOnWithout)) };
    await keepTry(key, next);
    return next;
  } catch (failure) {
    dropTry(key);
    throw failure;
  }
}

/**
 * The lists are only needed after a refused repeat, so unreadable ones don't stop the transfer. But
 * without a login it would be refused, too.
 */
function goOnWithout(failure: unknown): Seen {
  if (needsLogin(failure)) throw failure;
  return {};
}

/** Payouts leave the same entry among the earnings as transfers, and one in their own history. */
async function readPayments(own: Desk, amount: number): Promise<Traces> {
  const [{ records }, { list }] = await Promise.all([
    own.pay.transactions(1, 20, 'CONSUME_SETTLE'),
    own.profile.settleHistory(1, 20),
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

async function wasCarriedOut(own: Desk, open: Transfer): Promise<boolean> {
  const { wasDone } = await lookFor(
    open,
    () => readPayments(own, open.amount),
    ([moved = 0, paidOut = 0]) => moved > paidOut,
  );
  return wasDone;
}

const SIGNS = '0123456789abcdefghijklmnopqrstuvwxyz';

function genTransferRequestNo(): string {
  const random = crypto.getRandomValues(new Uint8Array(8));
  return Date.now() + Array.from(random, (value) => SIGNS[value % SIGNS.length]).join('');
}
