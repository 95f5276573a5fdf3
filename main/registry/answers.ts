import type { OkResult } from '@vondrel/bridge';

/** The failure as a sentence, without the name of its type. */
export function messageOf(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure);
}

/** For operations whose failures are expected: the page shows the sentence in place. */
export function okResult<Data extends object>(work: () => Data): OkResult<Data> {
  try {
    return { ok: true, ...work() };
  } catch (failure) {
    return { ok: false, error: messageOf(failure) };
  }
}
