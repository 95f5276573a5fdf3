const MANUAL_CHECK_TIMEOUT_MS = 30_000;
const AUTO_RETRY_DELAY_MS = 30 * 60_000;

/** Whether the user waits for the outcome of a check; nobody waits longer than half a minute. */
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

/** How long to wait before trying again by itself; once in a run, and never for the user's own checks. */
export function decideAutoCheckRetry(isManual: boolean, isRetryUsed: boolean): number | undefined {
  return isManual || isRetryUsed ? undefined : AUTO_RETRY_DELAY_MS;
}
