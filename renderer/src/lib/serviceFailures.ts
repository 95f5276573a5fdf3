import type { FailureCode } from '@vondrel/bridge';

const has = (failure: unknown, code: FailureCode): boolean =>
  (Object(failure) as { failureCode?: unknown }).failureCode === code;

/** After such a failure nobody knows whether the service has done what it was asked. */
export const isUnanswered = (failure: unknown): boolean => has(failure, 'unanswered');

/** The service wants to know who asks: a login may also have ended by itself. */
export const needsLogin = (failure: unknown): boolean => has(failure, 'login');
