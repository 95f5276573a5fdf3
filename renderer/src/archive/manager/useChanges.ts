import { errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { useOneAtATime } from '../../lib/useOneAtATime';

/** What to tell the user about a change. */
export interface Outcome {
  kind: 'done' | 'refused';
  text: string;
  /** The name of the entry that is there now. */
  name?: string;
  /** It was there before. */
  isKnown?: boolean;
}

/** Nothing when the user thinks better of it. */
export type Change = Promise<Outcome | undefined>;

export const done = (text: string): Outcome => ({ kind: 'done', text });
export const refused = (text: string): Outcome => ({ kind: 'refused', text });

/** Tells of a failure, too; `failure` begins the sentence. */
export async function attempt(failure: string, change: () => Change): Change {
  try {
    return await change();
  } catch (error) {
    return refused(`${failure}：${errMsg(error)}`);
  }
}

/** Runs one change at a time; another one meanwhile does nothing. */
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
