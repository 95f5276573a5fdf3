import { dropTry, endTry, keepTry, openTry } from './openTries';
import { isUnanswered } from './serviceFailures';

type Id = number | string;

/** Where it shows that something was done, one list for each place. */
type Traces = readonly (readonly Id[])[];

interface Deed {
  /** Tells it apart from others. */
  key: string;
  /** What the service has that is just like it. Once it is done, each list has a new entry. */
  find: () => Promise<Traces>;
  /** The same as the page has it already; it saves a request. */
  known?: Traces;
  act: () => Promise<unknown>;
}

/** A try whose answer never came. */
interface OpenTry {
  before: readonly Id[];
  at: number;
  /** The service may still be at work on it until then. */
  until?: number;
}

/** Who does the same again later means it. */
const RETRY_MS = 24 * 3600_000;
/** A request takes no longer than this. */
const ARRIVAL_MS = 10_000;
const LOOK_AGAIN_MS = 2000;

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
  const found = open ? await lookFor(open, find) : (known ?? (await find()));
  const wasDone = open !== undefined && isDone(open, found);
  if (!wasDone) {
    const at = Date.now();
    const next: OpenTry = { before: found.flat(), at, until: at + ARRIVAL_MS };
    await keepTry(key, next);
    try {
      await act();
    } catch (failure) {
      const now = Date.now();
      // What the client has waited for in vain may take as long again.
      if (isUnanswered(failure))
        await keepTry(key, { ...next, until: now + now - at }).catch(() => {});
      else dropTry(key);
      throw failure;
    }
  }
  endTry(key);
  return wasDone;
}

const isDone = ({ before }: OpenTry, found: Traces): boolean =>
  found.every((ids) => ids.some((id) => !before.includes(id)));

/** What there is of an open try, as soon as it is done or can no longer arrive. */
async function lookFor(open: OpenTry, find: Deed['find']): Promise<Traces> {
  // The clock may have been set back.
  const until = Math.min(open.until ?? 0, Date.now() + ARRIVAL_MS);
  for (;;) {
    const isLast = Date.now() >= until;
    const found = await find();
    if (isLast || isDone(open, found)) return found;
    await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
  }
}
