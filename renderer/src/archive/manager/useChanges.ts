import { errMsg } from '@vondrel/bridge';
import { useRef, useState } from 'react';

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

/** Runs one change at a time; another one meanwhile does nothing. `failure` begins the sentence. */
export function useChanges() {
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);
  const run = async (failure: string, change: () => Change): Change => {
    if (isRunning.current) return undefined;
    isRunning.current = true;
    setBusy(true);
    try {
      return await change();
    } catch (error) {
      return refused(`${failure}：${errMsg(error)}`);
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  };
  return { isBusy, run };
}
