import type { PersonInput } from '../../birth/types';
import { writeLocal } from '../../lib/localCopy';

/** A person who was just added to the archive. */
export interface SavedPerson {
  uid: string;
  name: string;
  /** The birth that was saved, and the one with which the chart was opened. */
  person: PersonInput;
  opened: PersonInput;
}

const SAVED_KEY = 'vdl.savedPerson';

/** Writing to local storage fires a `storage` event in all other windows. */
export function tellOtherWindows(saved: SavedPerson): void {
  writeLocal(SAVED_KEY, JSON.stringify(saved));
  writeLocal(SAVED_KEY, null);
}

/** Calls `run` when another window saves a person. Returns a function that stops listening. */
export function onSavedElsewhere(run: (saved: SavedPerson) => void): () => void {
  const hear = ({ key, newValue }: StorageEvent) => {
    if (key === SAVED_KEY && newValue) run(JSON.parse(newValue) as SavedPerson);
  };
  window.addEventListener('storage', hear);
  return () => window.removeEventListener('storage', hear);
}
