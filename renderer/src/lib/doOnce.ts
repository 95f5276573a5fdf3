import { oneRun } from './oneRun';
import { dropTry, endTry, keepTry, openTry } from './openTries';
import { isUnanswered } from './serviceFailures';
import { arrivalAfter, lookFor, type Seen, seenIn, type Traces } from './traces';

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
interface OpenTry extends Seen {
  amount?: number | undefined;
  at: number;
}

/** After this time, the same action counts as a new one. */
const RETRY_MS = 24 * 3600_000;

function openOf(key: string): OpenTry | undefined {
  const last = openTry<OpenTry>(key);
  return last && Date.now() - last.at < RETRY_MS ? last : undefined;
}

/** Whether the action with this key may have been carried out although its answer was lost. */
export const mayBeDone = (key: string): boolean => openOf(key) !== undefined;

/**
 * For actions that must not happen twice, such as a tip or a published text. If the answer to a
 * request was lost, the next call first checks whether the service has carried it out, also after a
 * restart. Resolves to true if it had, so nothing was sent this time.
 */
export async function doOnce(deed: Deed): Promise<boolean> {
  // The user may press again before the first result is shown.
  let isFirst = false;
  const wasDone = await oneRun(deed.key, () => {
    isFirst = true;
    return tryOnce(deed);
  });
  return wasDone || !isFirst;
}

async function tryOnce({ key, amount, find, known, act }: Deed): Promise<boolean> {
  const open = openOf(key);
  const last = open && (await lookFor(open, () => find(open.amount)));
  if (!last?.wasDone) {
    const present =
      (open?.amount === amount ? last?.found : undefined) ?? known ?? (await find(amount));
    const at = Date.now();
    const next: OpenTry = { ...seenIn(present), amount, at };
    await keepTry(key, next);
    try {
      await act();
    } catch (failure) {
      if (isUnanswered(failure))
        await keepTry(key, { ...next, until: arrivalAfter(at, failure) }).catch(() => {});
      else dropTry(key);
      throw failure;
    }
  }
  endTry(key);
  return last?.wasDone === true;
}
