import type { FateDocVo, FateGroup } from '@vondrel/bridge';
import { getDb } from '../db/connection';
import { addGroup, listGroups } from '../db/dao/groups';
import { listPersons, personAdder, setPersonFateCode } from '../db/dao/persons';
import { UNGROUPED_NAME } from './collectUpload';
import { birthText } from './fateDates';

interface Counts {
  imported: number;
  skipped: number;
}

/**
 * Adds the persons of the service that are not here yet; those that are keep all they have. What was
 * added before a failure stays, and is known the next time.
 */
export function mergeCloudFates(groups: readonly FateGroup[]): Counts {
  const db = getDb();
  const counts: Counts = { imported: 0, skipped: 0 };
  let failure: unknown;
  db.transaction(() => {
    try {
      merge(groups, counts);
    } catch (error) {
      // The database may have given up the transaction itself.
      if (!db.inTransaction) throw error;
      failure = error;
    }
  })();
  if (failure) throw failure;
  return counts;
}

function merge(groups: readonly FateGroup[], counts: Counts): void {
  const groupIds = new Map(listGroups().map(({ groupName, id }) => [groupName, id]));
  const persons = listPersons();
  const codes = new Set(persons.map(({ fateCode }) => fateCode));
  const uids = new Map(
    persons.map(({ uid, name, bornDate, groupId }) => [
      identity(name, birthText(bornDate), groupId),
      uid,
    ]),
  );
  const add = personAdder();

  for (const { groupName, fateDocList } of groups) {
    const group = groupName?.trim();
    if (!group) continue;
    const groupId = group === UNGROUPED_NAME ? null : groupOf(group, groupIds);
    for (const doc of fateDocList ?? []) {
      const name = doc.fateName?.trim();
      const bornDate = doc.dateType === 1 ? doc.lunarDate : doc.solarDate;
      if (!name || !bornDate) continue;
      const fateCode = doc.fateCode?.trim() ?? '';
      const known = identity(name, bornDate, groupId);
      const uid = uids.get(known);
      if (fateCode && codes.has(fateCode)) counts.skipped++;
      else if (uid) {
        if (fateCode) setPersonFateCode(uid, fateCode);
        counts.skipped++;
      } else {
        uids.set(known, add({ ...personOf(doc), name, bornDate, groupId, fateCode }));
        counts.imported++;
      }
      if (fateCode) codes.add(fateCode);
    }
  }
}

const identity = (name: string, bornDate: string, groupId: number | null) =>
  JSON.stringify([name, bornDate, groupId || null]);

/** No group when the archive takes no more of them. */
function groupOf(name: string, known: Map<string, number>): number | null {
  const id = known.get(name);
  if (id) return id;
  try {
    const added = addGroup(name).id;
    known.set(name, added);
    return added;
  } catch {
    return null;
  }
}

function personOf({ gender, eightChar, dateType, leapMonth, remark }: FateDocVo) {
  return {
    gender: gender === 0 ? 0 : 1,
    bazi: eightChar,
    dateType: dateType === 1 ? ('CN' as const) : ('EN' as const),
    monthType: leapMonth === true ? ('RUN' as const) : ('NORMAL' as const),
    remark,
  };
}
