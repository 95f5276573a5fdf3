import type { FailureCode } from '@vondrel/bridge';
import { isNeedLoginError } from './envelope';

type Coded = Partial<Record<'failureCode', FailureCode>>;

/** The failure itself; the shell hands its code to the page beside the text. */
function coded(failure: unknown, failureCode: FailureCode): unknown {
  return failure instanceof Error
    ? Object.assign(failure, { failureCode } satisfies Coded)
    : failure;
}

export const asUnanswered = (failure: unknown): unknown => coded(failure, 'unanswered');

/** Also for refusals of our own. What may have been done stays `unanswered`, whatever its words are. */
export function withLoginCode(failure: unknown): unknown {
  const { failureCode } = Object(failure) as Coded;
  return !failureCode && isNeedLoginError(failure) ? coded(failure, 'login') : failure;
}
