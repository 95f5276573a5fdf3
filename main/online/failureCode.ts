import type { FailureCode } from '@vondrel/bridge';
import { isNeedLoginError } from './envelope';

type Coded = Partial<Record<'failureCode', FailureCode>>;

/** Adds the code to the failure. The shell sends it to the page together with the text. */
function coded(failure: unknown, failureCode: FailureCode): unknown {
  return failure instanceof Error
    ? Object.assign(failure, { failureCode } satisfies Coded)
    : failure;
}

export const asUnanswered = (failure: unknown): unknown => coded(failure, 'unanswered');

/**
 * Marks failures that ask for a login, also our own. One that is `unanswered` stays so, whatever
 * its message says, because the service may have carried out the request.
 */
export function withLoginCode(failure: unknown): unknown {
  const { failureCode } = Object(failure) as Coded;
  return !failureCode && isNeedLoginError(failure) ? coded(failure, 'login') : failure;
}
