import { dropTry, endTry, keepTry, openTry } from './openTries';
import { isUnanswered } from './serviceFailures';

type Id = number | string;

/**
 * Ids by which the service shows that the action was carried out, one list for each place where it
 * shows. A tip shows among the tips of the answer and among the user's payments.
 */
type Traces = readonly (readonly Id[])[];

interface Deed {
  /** Identifies the action: the same key means the same action. */
  key: string;
  /** The coins that it moves, if any. The user may choose another amount for the next try. */
  amount?: number;
  /**
   * Reads the entries that the action with this amount can have left at the service. After the
   * action, each list has a new entry.
   */
  find: (amount: number | undefined) => Promise<Traces>;
  /** The same lists, if the page has them already; saves a request. */
  known?: Traces;
  act: () => Promise<unknown>;
}

/** A request whose answer never came. */
interface OpenTry {
  before: readonly Id[];
  amount?: number | undefined;
  at: number;
  /** Until then the request may still reach the service. */
  until?: number;
}

/** After this time, the same action counts as a new one. */
const RETRY_MS = 24 * 3600_000;
/** The longest time that a request normally takes. */
const ARRIVAL_MS = 10_000;
const LOOK_AGAIN_MS = 2000;

const running = new Map<string, Promise<boolean>>();

/**
 * For actions that must not happen twice, such as a tip or a published text. If the answer to a
 * request was lost, the next call first checks whether the service has carried it out, also after a
 * restart. Resolves to true if it had, so nothing was sent this time.
 */
export async function doOnce(deed: Deed): Promise<boolean> {
  const { key } = deed;
  const earlier = running.get(key);
  // The user pressed again before the first result was shown.
  if (earlier) return earlier.then(() => true);
  const run = tryOnce(deed);
  running.set(key, run);
  try {
    return await run;
  } finally {
    running.delete(key);
  }
}

async function tryOnce({ key, amount, find, known, act }: Deed): Promise<boolean> {
  const last = openTry<OpenTry>(key);
  const open = last && Date.now() - last.at < RETRY_MS ? last : undefined;
  const found = open && (await lookFor(open, find));
  const wasDone = open !== undefined && found !== undefined && isDone(open, found);
  if (!wasDone) {
    const present = (open?.amount === amount ? found : undefined) ?? known ?? (await find(amount));
    const at = Date.now();
    const next: OpenTry = { before: present.flat(), amount, at, until: at + ARRIVAL_MS };
    await keepTry(key, next);
    try {
      await act();
    } catch (failure) {
      const now = Date.now();
      // No answer came for `now - at` milliseconds. The request may take as long again to arrive.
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

/** Reads the lists until they show the request, or until it can no longer arrive. */
async function lookFor(open: OpenTry, find: Deed['find']): Promise<Traces> {
  // The clock may have been set back.
  const until = Math.min(open.until ?? 0, Date.now() + ARRIVAL_MS);
  for (;;) {
    const isLast = Date.now() >= until;
    const found = await find(open.amount);
    if (isLast || isDone(open, found)) return found;
    await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
  }
}
