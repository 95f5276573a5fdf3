const running = new Map<string, Promise<unknown>>();

/**
 * Runs an action that must not be carried out twice. While it runs, a second call with the same key
 * sends nothing and gets the result of the first one. The key names the account, too.
 */
export async function oneRun<Result>(key: string, action: () => Promise<Result>): Promise<Result> {
  const earlier = running.get(key);
  if (earlier) return earlier as Promise<Result>;
  const run = action();
  running.set(key, run);
  try {
    return await run;
  } finally {
    running.delete(key);
  }
}

/** The action with this key that is still running, if there is one. */
export const runUnderway = <Result>(key: string): Promise<Result> | undefined =>
  running.get(key) as Promise<Result> | undefined;
