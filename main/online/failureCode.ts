import type { FailureCode } from '@vondrel/bridge';
import { isForbidden, isNeedLoginError } from './envelope';
import { readStoredToken } from './tokens';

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

/**
 * Marks failures that ask for a login, also our own. What a signed-in user is forbidden is none of
 * them: another login wouldn't help, and the page shows the reason.
 */
export const withLoginCode = (failure: unknown): unknown =>
  isLoginRefused(failure) && !(isForbidden(failure) && readStoredToken())
    ? coded(failure, 'login')
    : failure;
