import type { FailureCode } from '@vondrel/bridge';

const has = (failure: unknown, code: FailureCode): boolean =>
  (Object(failure) as { failureCode?: unknown }).failureCode === code;

/** The answer was lost, so the service may or may not have carried out the request. */
export const isUnanswered = (failure: unknown): boolean => has(failure, 'unanswered');

/** The request needs a login. The user may be signed out, or the login may have expired. */
export const needsLogin = (failure: unknown): boolean => has(failure, 'login');
