import { draftOf, keepDraft } from './drafts';
import { isUnanswered } from './serviceFailures';

type Id = number | string;

interface Deed {
  /** Tells it apart from others. */
  key: string;
  /** What the service has that is just like it. */
  find: () => Promise<readonly Id[]>;
  /** The same as the page has it already; it saves a request. */
  known?: readonly Id[];
  act: () => Promise<unknown>;
}

/** A try whose answer never came. */
interface OpenTry {
  before: readonly Id[];
  at: number;
}

/** Who does the same again later means it. */
const RETRY_MS = 24 * 3600_000;

/**
 * For what must not happen twice: coins that move, words that others read. When the answer to a try
 * was lost, the next one first looks whether it was done, also after a restart. Answers whether it
 * was: then it may have been meant a little differently this time.
 */
export async function doOnce({ key, find, known, act }: Deed): Promise<boolean> {
  const name = `unanswered:${key}`;
  const last = draftOf(name) as OpenTry | undefined;
  const open = last && Date.now() - last.at < RETRY_MS ? last : undefined;
  const found = (!open && known) || (await find());
  const before = open?.before ?? found;
  const wasDone = found.some((id) => !before.includes(id));
  if (!wasDone) {
    keepDraft(name, { before, at: Date.now() } satisfies OpenTry);
    try {
      await act();
    } catch (failure) {
      if (!isUnanswered(failure)) keepDraft(name, null);
      throw failure;
    }
  }
  keepDraft(name, null);
  return wasDone;
}
