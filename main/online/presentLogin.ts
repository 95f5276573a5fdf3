import { setTimeout } from 'node:timers/promises';
import { isLoginRefused } from './failureCode';
import { sameLogin } from './sameLogin';
import { readStoredTokens } from './tokens';

/** How long a refused request waits for the answers to others. */
const PATIENCE_MS = 10_000;
/**
 * A stale login sent by a third request may end the new one, too. But a service that renews the login
 * with every answer may refuse a request for another reason.
 */
const MOST_REPEATS = 2;

/** Requests without an answer yet. Each answer may bring a new login. */
const underway = new Set<Promise<unknown>>();

/** `work` sends a request and stores the login that its answer renews. */
export async function untilAnswered<Answer>(work: () => Promise<Answer>): Promise<Answer> {
  const answer = work();
  underway.add(answer);
  try {
    return await answer;
  } finally {
    underway.delete(answer);
  }
}

/**
 * Sends a request with this login token. A service may replace the tokens with each renewal, and
 * then refuses all other requests that were sent with the former ones. Such a request is sent again
 * with the new login, also if it changes something: with a refused login nothing was done.
 */
export async function withPresentLogin<Reply>(
  token: string,
  send: (token: string) => Promise<Reply>,
  repeats = MOST_REPEATS,
): Promise<Reply> {
  const isSame = sameLogin();
  const before = readStoredTokens();
  try {
    return await send(token);
  } catch (failure) {
    if (repeats === 0 || !isLoginRefused(failure)) throw failure;
    // The answer with the new login may arrive after the refusal.
    await Promise.race([
      Promise.allSettled(underway),
      setTimeout(PATIENCE_MS, undefined, { ref: false }),
    ]);
    const { login, refresh } = readStoredTokens();
    const isRenewed = login !== before.login || refresh !== before.refresh;
    if (!login || !isRenewed || !isSame()) throw failure;
    return withPresentLogin(login, send, repeats - 1);
  }
}
