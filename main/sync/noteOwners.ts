import type { PersonRow } from '@vondrel/bridge';
import { chartKeyFromPerson } from '../db/chartKey';
import { nameOf } from './cloudPersons';
import type { Comparison } from './differences';

/**
 * Notes are synced under the chart key of their person, not under the person's id. The key comes
 * from the account's data: every computer has the same, even if it has corrected the person since.
 */
export interface NoteOwners {
  /** By uid. */
  persons: ReadonlyMap<string, PersonRow>;
  /** Returns the uid of the person here to whom a chart key belongs. */
  personOf: (chartKey: string) => string | undefined;
  /**
   * Returns the person of a note that comes back from the service with this key: still `uid`, unless
   * the key belongs to somebody else.
   */
  personStill: (uid: string, chartKey: string) => string;
  /** The chart key under which a note of the person is synced. */
  keyFor: (uid: string, presentKey: string) => string;
}

export function noteOwners({ persons, matches, sharedNames }: Comparison): NoteOwners {
  const byUid = new Map(persons.map((person) => [person.uid, person]));
  const cloudKeys = new Map([...matches].map(([doc, { uid }]) => [uid, chartKeyFromPerson(doc)]));
  const ownKeys = new Map(persons.map((person) => [person.uid, chartKeyFromPerson(person)]));
  const inCloud = new Map([...cloudKeys].map(([uid, key]) => [key, uid]));
  // If several persons share a key, the one that was added first gets it.
  const newestFirst = [...persons].sort((a, b) => b.id - a.id);
  const here = new Map(newestFirst.map(({ uid }) => [ownKeys.get(uid)!, uid]));
  return {
    persons: byUid,
    personOf: (chartKey) => inCloud.get(chartKey) ?? here.get(chartKey),
    personStill(uid, chartKey) {
      // A person may be stored several times, with different hours. These entries share a key.
      const isHis = chartKey === cloudKeys.get(uid) || chartKey === ownKeys.get(uid);
      // If computers have the note on different persons, the last one to send it decides for all.
      return (isHis ? undefined : inCloud.get(chartKey)) ?? uid;
    },
    keyFor(uid, presentKey) {
      // The account has only one of the persons who share a name, maybe not this one.
      const isShared = sharedNames.has(nameOf(byUid.get(uid)!));
      const cloudKey = isShared ? undefined : cloudKeys.get(uid);
      // If the account doesn't know the person, the note keeps its key. Otherwise two computers with
      // different births would change it back and forth.
      return cloudKey ?? (presentKey || ownKeys.get(uid)!);
    },
  };
}
