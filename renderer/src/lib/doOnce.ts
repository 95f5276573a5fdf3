import { dropTry, endTry, keepTry, openTry } from './openTries';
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
  /** It failed while the page looked on. Otherwise the window was gone, and it may still arrive. */
  hasFailed?: boolean;
}

/** Who does the same again later means it. */
const RETRY_MS = 24 * 3600_000;
/** A request takes no longer than this. */
const ARRIVAL_MS = 10_000;

const running = new Map<string, Promise<boolean>>();

/**
 * For what must not happen twice: coins that move, words that others read. When the answer to a try
 * was lost, the next one first looks whether it was done, also after a restart. Answers whether it
 * was: then it may have been meant a little differently this time.
 */
export async function doOnce(deed: Deed): Promise<boolean> {
  const { key } = deed;
  const earlier = running.get(key);
  // A second press, before the user could see what became of the first.
  if (earlier) return earlier.then(() => true);
  const run = tryOnce(deed);
  running.set(key, run);
  try {
    return await run;
  } finally {
    running.delete(key);
  }
}

async function tryOnce({ key, find, known, act }: Deed): Promise<boolean> {
  const last = openTry<OpenTry>(key);
  const open = last && Date.now() - last.at < RETRY_MS ? last : undefined;
  if (open && !open.hasFailed) await arrivalOf(open);
  const found = (!open && known) || (await find());
  const before = open?.before ?? found;
  const wasDone = found.some((id) => !before.includes(id));
  if (!wasDone) {
    const next: OpenTry = { before, at: Date.now() };
    await keepTry(key, next);
    try {
      await act();
    } catch (failure) {
      if (isUnanswered(failure)) await keepTry(key, { ...next, hasFailed: true }).catch(() => {});
      else dropTry(key);
      throw failure;
    }
  }
  endTry(key);
  return wasDone;
}

function arrivalOf({ at }: OpenTry): Promise<void> {
  const left = Math.min(ARRIVAL_MS, at + ARRIVAL_MS - Date.now());
  return new Promise((resolve) => setTimeout(resolve, left));
}
