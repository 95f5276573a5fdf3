const MANUAL_CHECK_TIMEOUT_MS = 30_000;
const AUTO_RETRY_DELAY_MS = 30 * 60_000;

/**
 * Remembers for at most 30 seconds that the user has asked for a check and waits for the result.
 */
export function createManualFlag() {
  let timer: NodeJS.Timeout | undefined;
  const settle = () => {
    clearTimeout(timer);
    timer = undefined;
  };
  const peek = () => timer !== undefined;
  return {
    begin() {
      settle();
      timer = setTimeout(settle, MANUAL_CHECK_TIMEOUT_MS).unref();
    },
    peek,
    consume() {
      const isSet = peek();
      settle();
      return isSet;
    },
    settle,
  };
}

/**
 * The delay before a failed check is repeated automatically. This happens once in a run, and never
 * for checks that the user has asked for.
 */
export function decideAutoCheckRetry(isManual: boolean, isRetryUsed: boolean): number | undefined {
  return isManual || isRetryUsed ? undefined : AUTO_RETRY_DELAY_MS;
}
