import type { PersonInput } from '../../birth/types';
import { writeLocal } from '../../lib/localCopy';

/** Somebody who was just added to the archive. */
export interface SavedPerson {
  uid: string;
  name: string;
  /** The birth that is in the archive now, and the one with which the chart was opened. */
  person: PersonInput;
  opened: PersonInput;
}

const SAVED_KEY = 'vdl.savedPerson';

/** All windows share their storage, and hear of what another one writes there. */
export function tellOtherWindows(saved: SavedPerson): void {
  writeLocal(SAVED_KEY, JSON.stringify(saved));
  writeLocal(SAVED_KEY, null);
}

/** Runs with whom another window has saved; answers how to hear no more of it. */
export function onSavedElsewhere(run: (saved: SavedPerson) => void): () => void {
  const hear = ({ key, newValue }: StorageEvent) => {
    if (key === SAVED_KEY && newValue) run(JSON.parse(newValue) as SavedPerson);
  };
  window.addEventListener('storage', hear);
  return () => window.removeEventListener('storage', hear);
}
