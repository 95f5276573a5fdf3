import type { ArchiveSubject } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useRereading } from '../lib/useRereading';

/**
 * What `load` answers; undefined until the first time. It deals with its own failures, and is asked
 * again when one of these subjects has changed in the archive.
 */
export const useLoaded = <Value>(
  load: () => Promise<Value>,
  subjects?: readonly ArchiveSubject[],
): Value | undefined => useReloaded(load, subjects)[0];

type Reloaded<Value> = [
  value: Value | undefined,
  reload: () => void,
  /** Shows at once what the store is told, which is then read again. */
  change: (edit: (now: Value) => Value) => void,
];

/**
 * The same, with a function that asks again. `question` stands for what `load` asks about: another
 * one is asked at once, and the former answer stays until then.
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
      // An answer that was overtaken is dropped.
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
    // What is being read does not know of it, and would show the former state once more.
    latest.current = undefined;
    setValue((now) => now && edit(now));
  };
  return [value, () => void read(), change];
}
