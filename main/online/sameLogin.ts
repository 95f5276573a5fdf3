import { currentApiEnv } from './environment';

let changes = 0;

/** Has to be called at each sign-in and sign-out. */
export function loginChanged(): void {
  changes++;
}

/**
 * Returns a function that tells whether the login is still the same. A late reply must not sign in
 * a user who has signed out meanwhile, nor rename the next user.
 */
export function sameLogin(): () => boolean {
  const before = changes;
  const env = currentApiEnv();
  return () => changes === before && currentApiEnv() === env;
}
