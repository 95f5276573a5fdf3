import type { ArchiveSubject } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useArchiveChange } from '../lib/useArchiveChange';

/**
 * What `load` answers; undefined until the first time. It deals with its own failures, and is asked
 * again when one of these subjects has changed in the archive.
 */
export const useLoaded = <Value>(
  load: () => Promise<Value>,
  subjects?: readonly ArchiveSubject[],
): Value | undefined => useReloaded(load, subjects)[0];

/** The same, with a function that asks again. */
export function useReloaded<Value>(
  load: () => Promise<Value>,
  subjects: readonly ArchiveSubject[] = [],
): [value: Value | undefined, reload: () => void] {
  const [value, setValue] = useState<Value>();
  const latest = useRef(0);
  const read = () => {
    const run = ++latest.current;
    void load().then((answer) => {
      // An answer that was overtaken is dropped.
      if (run === latest.current) setValue(() => answer);
    });
  };
  const start = useEffectEvent(read);
  useEffect(() => {
    start();
    return () => {
      latest.current = -1;
    };
  }, []);
  useArchiveChange(subjects, read);
  return [value, read];
}
