import { isNetworkFailure } from '@vondrel/bridge';

type Id = number | string;

/**
 * Ids by which the service shows that an action was carried out, one list for each place where it
 * shows. A tip shows among the tips of the answer and among the user's payments. The other entries
 * of these lists are undefined.
 */
export type Traces = readonly (readonly (Id | undefined)[])[];

/** For entries of a list; the service may leave out an amount, and old tries have none. */
export const isSameSum = (coins: number | undefined, entry: number | undefined): boolean =>
  coins === undefined || entry === undefined || Math.abs(entry) === coins;

/** What the lists held before the request was sent. */
export interface Seen {
  /** Missing if the lists could not be read, and in transfers stored before 1.0.0. */
  before?: readonly Id[];
  /** For each list, whether it had any entry. */
  wasFilled?: readonly boolean[];
  /** Until then the request may still reach the service. */
  until?: number;
}

/** The longest time that a request normally takes. */
const ARRIVAL_MS = 10_000;
const LOOK_AGAIN_MS = 2000;

/** Call this right before the request is sent. */
export const seenIn = (found: Traces): Seen => ({
  before: found.flat().filter((id) => id !== undefined),
  wasFilled: found.map((ids) => ids.length > 0),
  until: Date.now() + ARRIVAL_MS,
});

/**
 * A request that was sent at `sentAt` and got no answer may take as long again to arrive. If the
 * connection broke early, the service may still need the usual time.
 */
export const arrivalAfter = (sentAt: number, failure: unknown): number =>
  Math.max(Date.now() + Date.now() - sentAt, isNetworkFailure(failure) ? sentAt + ARRIVAL_MS : 0);

/**
 * Reads the lists until they show the action, or until the request can no longer arrive. `isDone`
 * gets the number of new entries in each list.
 */
export async function lookFor(
  { before = [], wasFilled, until = 0 }: Seen,
  find: () => Promise<Traces>,
  isDone = (added: number[]) => added.every((count) => count > 0),
): Promise<{ found: Traces; wasDone: boolean }> {
  // The clock may have been set back.
  const end = Math.min(until, Date.now() + ARRIVAL_MS);
  for (;;) {
    const isLast = Date.now() >= end;
    const found = await find();
    // The service may leave out an empty list. But these lists never lose their entries, so one
    // that had some is only missing in this reply.
    if (found.some((ids, place) => ids.length === 0 && wasFilled?.[place])) {
      throw new Error('没有查到上一次是否成功，请稍后重试');
    }
    const isNew = (id: Id | undefined) => id !== undefined && !before.includes(id);
    const wasDone = isDone(found.map((ids) => ids.filter(isNew).length));
    if (wasDone || isLast) return { found, wasDone };
    await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
  }
}
