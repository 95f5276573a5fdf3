/** A local model takes any word for a key, and that word may stand in a sentence. */
const SHORTEST_KEY = 8;

/** Some providers quote the key when they refuse it, and so does `fetch` when it cannot send it. */
export function hideKey(text: string, key: string | null | undefined): string {
  return key && key.length >= SHORTEST_KEY ? text.replaceAll(key, '******') : text;
}

/** The same for a failure with all that a log would tell of it. */
export function hideKeyIn(failure: unknown, key: string | null): unknown {
  if (failure instanceof Error) {
    failure.message = hideKey(failure.message, key);
    failure.stack = hideKey(failure.stack ?? '', key);
    hideKeyIn(failure.cause, key);
  }
  return failure;
}
