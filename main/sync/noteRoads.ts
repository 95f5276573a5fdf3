import type { PersonRow } from '@vondrel/bridge';
import { chartKeyFromPerson } from './chartKey';
import { nameOf } from './cloudPersons';
import type { Comparison } from './differences';

/**
 * Notes travel with the chart key of their person and without his number. What he is called in the
 * account is the same for every computer, whatever was corrected meanwhile on one of them.
 */
export interface NoteRoads {
  /** By uid. */
  persons: ReadonlyMap<string, PersonRow>;
  /** The uid of the person here to whom a key leads. */
  personOf: (chartKey: string) => string | undefined;
  /** The same for a note that is on a person here and came back with a key. */
  personStill: (uid: string, chartKey: string) => string;
  /** The key with which a note of the person travels. */
  keyFor: (uid: string, presentKey: string) => string;
}

export function noteRoads({ persons, matches, sharedNames }: Comparison): NoteRoads {
  const byUid = new Map(persons.map((person) => [person.uid, person]));
  const cloudKeys = new Map([...matches].map(([doc, { uid }]) => [uid, chartKeyFromPerson(doc)]));
  const ownKeys = new Map(persons.map((person) => [person.uid, chartKeyFromPerson(person)]));
  const inCloud = new Map([...cloudKeys].map(([uid, key]) => [key, uid]));
  // Of several persons with one key the first that was added.
  const newestFirst = [...persons].sort((a, b) => b.id - a.id);
  const here = new Map(newestFirst.map(({ uid }) => [ownKeys.get(uid)!, uid]));
  return {
    persons: byUid,
    personOf: (chartKey) => inCloud.get(chartKey) ?? here.get(chartKey),
    personStill(uid, chartKey) {
      // Two candidate birth hours of one person share a key.
      const isHis = chartKey === cloudKeys.get(uid) || chartKey === ownKeys.get(uid);
      // Where computers have it on different persons, the last one to send it decides for all.
      return (isHis ? undefined : inCloud.get(chartKey)) ?? uid;
    },
    keyFor(uid, presentKey) {
      // The account has one of those who share a name, and may mean another one.
      if (sharedNames.has(nameOf(byUid.get(uid)!))) return presentKey || ownKeys.get(uid)!;
      return cloudKeys.get(uid) ?? ownKeys.get(uid)!;
    },
  };
}
