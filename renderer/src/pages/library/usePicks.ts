import { useMemo, useState } from 'react';
import type { PersonEntry } from './personRows';

export interface Picks {
  /** In the order in which the user picked them; deleted persons are left out. */
  uids: readonly string[];
  has: (entry: PersonEntry) => boolean;
  /** Picks or unpicks all of these persons. */
  pick: (entries: readonly PersonEntry[], isPicked: boolean) => void;
  clear: () => void;
}

const NONE: ReadonlySet<string> = new Set();

/** Persons of any page of the list, picked to be compared. */
export function usePicks(entries: readonly PersonEntry[]): Picks {
  const [picked, setPicked] = useState(NONE);
  const uids = useMemo(() => {
    if (picked.size === 0) return [];
    const known = new Set(entries.map(({ row }) => row.uid));
    return [...picked].filter((uid) => known.has(uid));
  }, [picked, entries]);
  return {
    uids,
    has: ({ row }) => picked.has(row.uid),
    pick(chosen, isPicked) {
      const next = new Set(picked);
      for (const { row } of chosen) {
        if (isPicked) next.add(row.uid);
        else next.delete(row.uid);
      }
      setPicked(next);
    },
    clear: () => setPicked(NONE),
  };
}
