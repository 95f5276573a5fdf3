const SIGNS = '0123456789abcdefghijklmnopqrstuvwxyz';

function genTransferRequestNo(): string {
  const random = crypto.getRandomValues(new Uint8Array(8));
  return Date.now() + Array.from(random, (value) => SIGNS[value % SIGNS.length]).join('');
}

let unanswered: { what: string; requestNo: string } | undefined;

/**
 * The number of a transfer whose answer was lost is used again for the same one, which the service
 * then carries out only once. `what` tells transfers apart.
 */
export function transferNoFor(what: string): string {
  if (unanswered?.what !== what) unanswered = { what, requestNo: genTransferRequestNo() };
  return unanswered.requestNo;
}

/** The service has answered, whatever it said. */
export function transferAnswered(): void {
  unanswered = undefined;
}
