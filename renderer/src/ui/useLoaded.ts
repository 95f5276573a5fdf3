import type { ArchiveSubject } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useRereading } from '../lib/useRereading';

/**
 * The result of `load`; undefined until it arrives. `load` handles its own errors. It runs again
 * when one of these subjects has changed in the archive.
 */
export const useLoaded = <Value>(
  load: () => Promise<Value>,
  subjects?: readonly ArchiveSubject[],
): Value | undefined => useReloaded(load, subjects)[0];

type Reloaded<Value> = [
  value: Value | undefined,
  reload: () => void,
  /**
   * Optimistic update. Drops a running `load`; the change event of the archive starts a new one.
   */
  change: (edit: (now: Value) => Value) => void,
];

/**
 * The same, with a function to load again. `question` identifies what `load` asks for: when it
 * changes, `load` runs again, and the old value stays until then.
 */
export function useReloaded<Value>(
  load: () => Promise<Value>,
  subjects: readonly ArchiveSubject[] = [],
  question = '',
): Reloaded<Value> {
  const [value, setValue] = useState<Value>();
  const latest = useRef<symbol>(undefined);
  const read = () => {
    const run = Symbol('run');
    latest.current = run;
    return load().then((answer) => {
      // Ignores the result if a newer `load` has started.
      if (run === latest.current) setValue(() => answer);
    });
  };
  const start = useEffectEvent(read);
  useEffect(() => {
    void start();
    return () => {
      latest.current = undefined;
    };
  }, [question]);
  useRereading(subjects, read);
  const change = (edit: (now: Value) => Value) => {
    // A running `load` may return the state before this change.
    latest.current = undefined;
    setValue((now) => now && edit(now));
  };
  return [value, () => void read(), change];
}
