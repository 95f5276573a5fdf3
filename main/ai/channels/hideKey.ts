/** Shorter keys stay: local models accept any word as a key, and it may occur in normal text. */
const SHORTEST_KEY = 8;

/** Some providers quote the key when they refuse it, and so does `fetch` when it can't send it. */
export function hideKey(text: string, key: string | null | undefined): string {
  return key && key.length >= SHORTEST_KEY ? text.replaceAll(key, '******') : text;
}

/** Hides the key in the message, stack and causes of an error. */
export function hideKeyIn(failure: unknown, key: string | null): unknown {
  if (failure instanceof Error) {
    failure.message = hideKey(failure.message, key);
    failure.stack = hideKey(failure.stack ?? '', key);
    hideKeyIn(failure.cause, key);
  }
  return failure;
}
