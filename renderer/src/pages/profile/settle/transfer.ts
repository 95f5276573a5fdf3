import type { TransferResult } from '@vondrel/bridge';
import { dropTry, endTry, keepTry, openTry } from '../../../lib/openTries';
import { isUnanswered, needsLogin } from '../../../lib/serviceFailures';

/** The service carries out only one transfer for each number. */
interface Transfer {
  amount: number;
  requestNo: string;
}

const keyOf = (uid: string) => `transfer ${uid}`;

/** The transfer of this account whose answer never came. */
export const openTransferOf = (uid: string) => openTry<Transfer>(keyOf(uid));

/**
 * Turns earnings into coins, which cannot be undone. While an earlier transfer is open, sends that one
 * again instead, whatever the amount is now.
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
    // Without a login the service does not say what became of the earlier one.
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
