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
 * False for a failure that is `unanswered`, whatever its message says, because the service may have
 * carried out the request.
 */
export const isLoginRefused = (failure: unknown): boolean =>
  (Object(failure) as Coded).failureCode !== 'unanswered' && isNeedLoginError(failure);

/** Marks failures that ask for a login, also our own. */
export const withLoginCode = (failure: unknown): unknown =>
  isLoginRefused(failure) ? coded(failure, 'login') : failure;
