import { currentApiEnv } from './environment';

let changes = 0;

/** Told at each sign-in and sign-out. */
export function loginChanged(): void {
  changes++;
}

/**
 * The answer tells later whether the login is still the one of now: a reply to somebody who has signed
 * out meanwhile must not sign them in again, nor rename who came after.
 */
export function sameLogin(): () => boolean {
  const before = changes;
  const env = currentApiEnv();
  return () => changes === before && currentApiEnv() === env;
}
