import type {
  DuplicateNames,
  FateDocVo,
  FateGroup,
  PersonRow,
  SyncPushResult,
} from '@vondrel/bridge';
import { listGroups } from '../db/dao/groups';
import { listPersons } from '../db/dao/persons';
import { nameOf, UNGROUPED_NAME } from './cloudPersons';
import type { CloudPerson } from './cloudPersons';
import { compare, differencesOf } from './differences';
import { datesOf } from './fateDates';
import type { FateDates } from './fateDates';
import { isShortRemark, reviewPersonForUpload } from './reviewPerson';
import type { Review } from './reviewPerson';

interface Upload {
  groups: FateGroup[];
  result: SyncPushResult;
}

/**
 * Converts the archive's persons for upload and lists those left out. `cloud` is what the account
 * holds: the upload replaces no person there with another one, or with a different version.
 */
export function collectUpload(userId: string, cloud: readonly CloudPerson[] = []): Upload {
  const result: SyncPushResult = { pushed: 0, skipped: 0, cleaned: 0, issues: [], differing: 0 };
  const sentNames: string[] = [];
  const groups = listGroups();
  const groupIds = new Set(groups.map(({ id }) => id));
  const persons = listPersons();
  const comparison = compare(cloud, persons);
  const changed = new Set(differencesOf(comparison).map(({ uid }) => uid));
  const cloudOf = new Map([...comparison.matches].map(([doc, { uid }]) => [uid, doc]));
  const taken = new Set(cloud.map(({ name }) => name));
  const docsOf = (groupId: number | null) =>
    persons.filter((person) => (person.groupId || null) === groupId).flatMap(take);

  function take(person: PersonRow): FateDocVo[] {
    const review = reviewPersonForUpload(person, groupIds);
    const dates = review.skip ? undefined : datesOf(person);
    result.issues.push(...review.issues);
    if (!dates?.ok) {
      const { uid, name } = person;
      if (dates)
        result.issues.push({ uid, name: name ?? '', kind: 'skip', reason: '出生日期无法解析' });
      result.skipped++;
      return [];
    }
    const doc = cloudOf.get(person.uid);
    const isShared = comparison.sharedNames.has(nameOf(person));
    const replacesOther = !doc && taken.has(nameOf(person));
    // The user has to choose a version first.
    if (changed.has(person.uid) || (replacesOther && !isShared)) {
      result.differing++;
      return [];
    }
    result.pushed++;
    if (review.cleaned) result.cleaned++;
    sentNames.push(person.name ?? '');
    // If several persons share a name, the account keeps the one that it has.
    if (isShared && (doc || replacesOther)) return [];
    return [buildFateDoc(userId, person, review, dates, doc)];
  }

  const list: FateGroup[] = groups.map(({ id, groupName }) => ({
    groupName,
    fateDocList: docsOf(id),
  }));
  if (persons.some(({ groupId }) => !groupId))
    list.push({ groupName: UNGROUPED_NAME, fateDocList: docsOf(null) });
  // Persons of a deleted group are only reported, not uploaded.
  persons.filter(({ groupId }) => groupId && !groupIds.has(groupId)).forEach(take);

  result.duplicates = duplicateNames(sentNames);
  return { groups: list, result };
}

/** Converts only the chosen persons, each with the id of its counterpart in the account. */
export function collectChosen(
  userId: string,
  chosen: readonly [PersonRow, CloudPerson][],
): FateGroup[] {
  const names = new Map(listGroups().map(({ id, groupName }) => [id, groupName]));
  const groups = new Map<string, FateDocVo[]>();
  for (const [person, cloud] of chosen) {
    const review = reviewPersonForUpload(person, new Set(names.keys()));
    const numbered = { ...person, fateCode: cloud.fateCode };
    const doc = buildFateDoc(userId, numbered, review, datesOf(person), cloud);
    const name = names.get(person.groupId ?? 0) ?? UNGROUPED_NAME;
    groups.set(name, [...(groups.get(name) ?? []), doc]);
  }
  return [...groups].map(([groupName, fateDocList]) => ({ groupName, fateDocList }));
}

function buildFateDoc(
  userId: string,
  person: PersonRow,
  { eightChar, remark }: Review,
  { solarDate, lunarDate }: FateDates,
  cloud: CloudPerson | undefined,
): FateDocVo {
  return {
    userId,
    fateCode: person.fateCode || undefined,
    fateName: person.name,
    gender: person.gender,
    dateType: person.dateType === 'CN' ? 1 : 0,
    leapMonth: person.monthType === 'RUN',
    starMarking: false,
    solarDate,
    lunarDate,
    eightChar,
    remark: isShortRemark(person) ? remark : cloud?.remark || undefined,
  } satisfies Record<keyof FateDocVo, unknown>;
}

/** The service tells persons apart by their names. */
function duplicateNames(names: readonly string[]): DuplicateNames | undefined {
  const counts = new Map<string, number>();
  for (const name of names) counts.set(name, (counts.get(name) ?? 0) + 1);
  const shared = [...counts].map(([name, n]) => ({ name, n })).filter(({ n }) => n > 1);
  if (shared.length === 0) return undefined;
  return {
    groups: shared.length,
    count: shared.reduce((sum, { n }) => sum + n, 0),
    samples: shared.sort((a, b) => b.n - a.n).slice(0, 3),
  };
}
