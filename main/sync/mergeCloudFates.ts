import type { FateGroup, PersonRow } from '@vondrel/bridge';
import { getDb } from '../db/connection';
import { addGroup, findGroup, listGroups } from '../db/dao/groups';
import { listPersons, personAdder, setPersonFateCodes } from '../db/dao/persons';
import { cloudPersonsOf, matchPersons, UNGROUPED_NAME } from './cloudPersons';
import type { CloudPerson } from './cloudPersons';

interface Counts {
  imported: number;
  skipped: number;
}

/**
 * Adds the persons of the account that this archive lacks; the others keep their data. After a
 * failure the persons added so far stay, and the next run recognises them.
 */
export function mergeCloudFates(groups: readonly FateGroup[]): Counts {
  const db = getDb();
  const counts: Counts = { imported: 0, skipped: 0 };
  let failure: unknown;
  db.transaction(() => {
    try {
      merge(cloudPersonsOf(groups), counts);
    } catch (error) {
      // SQLite may have rolled back the transaction itself, for example on a full disk.
      if (!db.inTransaction) throw error;
      failure = error;
    }
  })();
  if (failure) throw failure;
  return counts;
}

function merge(cloud: readonly CloudPerson[], counts: Counts): void {
  const matches = learnNumbers(cloud);
  const groupIds = new Map(listGroups().map(({ groupName, id }) => [groupName, id]));
  const known = new Set([...matches.keys()].map(keyOf));
  const add = personAdder();
  for (const doc of cloud) {
    const { groupName, ...person } = doc;
    if (known.has(keyOf(doc))) {
      counts.skipped++;
      continue;
    }
    const groupId = groupName === UNGROUPED_NAME ? null : groupOf(groupName, groupIds);
    add({ ...person, groupId });
    known.add(keyOf(doc));
    counts.imported++;
  }
}

const keyOf = ({ fateCode, name, bornDate }: CloudPerson) =>
  fateCode || JSON.stringify([name, bornDate]);

/** Stores the service's ids with the persons here. `persons` may be an earlier state of them. */
export function learnNumbers(
  cloud: readonly CloudPerson[],
  persons: readonly PersonRow[] = listPersons(),
): Map<CloudPerson, PersonRow> {
  const matches = matchPersons(cloud, persons);
  const numbers = new Map<string, string>();
  for (const [{ fateCode }, { uid }] of matches) if (!numbers.has(uid)) numbers.set(uid, fateCode);
  const given = new Set(numbers.values());
  const changed = new Map<string, string>();
  for (const { uid, fateCode } of persons) {
    const number = numbers.get(uid);
    if (number && number !== fateCode) changed.set(uid, number);
    else if (!number && fateCode && given.has(fateCode)) changed.set(uid, '');
  }
  setPersonFateCodes(changed);
  return matches;
}

/** Null if the archive has the maximum number of groups already. */
function groupOf(name: string, known: Map<string, number>): number | null {
  const id = known.get(name) ?? findGroup(name)?.id;
  if (id) return id;
  try {
    const added = addGroup(name).id;
    known.set(name, added);
    return added;
  } catch {
    return null;
  }
}
