import { errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { useOneAtATime } from '../../lib/useOneAtATime';

/** The result of a change, as a message for the user. */
export interface Outcome {
  kind: 'done' | 'refused';
  text: string;
  /** The name of the entry after the change. */
  name?: string;
  /** The entry existed before. */
  isKnown?: boolean;
}

/** Resolves to undefined if the user cancels. */
export type Change = Promise<Outcome | undefined>;

export const done = (text: string): Outcome => ({ kind: 'done', text });
export const refused = (text: string): Outcome => ({ kind: 'refused', text });

/** Turns an exception into a message that begins with `failure`. */
export async function attempt(failure: string, change: () => Change): Change {
  try {
    return await change();
  } catch (error) {
    return refused(`${failure}：${errMsg(error)}`);
  }
}

/** Runs one change at a time and ignores others meanwhile. */
export function useChanges() {
  const [isBusy, setBusy] = useState(false);
  const runOne = useOneAtATime();
  const run = (failure: string, change: () => Change): Change =>
    runOne(async () => {
      setBusy(true);
      try {
        return await attempt(failure, change);
      } finally {
        setBusy(false);
      }
    });
  return { isBusy, run };
}
