import type { TransferResult } from '@vondrel/bridge';
import { dropTry, endTry, keepTry, openTry } from '../../../lib/openTries';
import { isUnanswered, needsLogin } from '../../../lib/serviceFailures';

/** The service carries out a `requestNo` only once, so a transfer can safely be repeated. */
interface Transfer {
  amount: number;
  requestNo: string;
}

const keyOf = (uid: string) => `transfer ${uid}`;

/** The transfer of this account that the service never answered. */
export const openTransferOf = (uid: string) => openTry<Transfer>(keyOf(uid));

/**
 * Turns earnings into coins, which can't be undone. If an earlier transfer is still open, this
 * repeats that one instead, and ignores `amount`.
 */
export async function transfer(uid: string, amount: number): Promise<TransferResult> {
  const key = keyOf(uid);
  const open = openTransferOf(uid);
  const next = open ?? { amount, requestNo: genTransferRequestNo() };
  if (!open) await keepTry(key, next);
  try {
    const result = await desk.pay.transferSettleToBalance(next.amount, next.requestNo);
    endTry(key);
    return result;
  } catch (failure) {
    // Without a login the service doesn't say what happened to the earlier transfer.
    const isOpen = isUnanswered(failure) || (open && needsLogin(failure));
    if (!isOpen) dropTry(key);
    throw failure;
  }
}

const SIGNS = '0123456789abcdefghijklmnopqrstuvwxyz';

function genTransferRequestNo(): string {
  const random = crypto.getRandomValues(new Uint8Array(8));
  return Date.now() + Array.from(random, (value) => SIGNS[value % SIGNS.length]).join('');
}
