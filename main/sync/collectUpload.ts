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

interface DocGroup extends FateGroup {
  groupName: string;
  fateDocList: FateDocVo[];
}

interface Upload {
  groups: FateGroup[];
  result: SyncPushResult;
}

/**
 * Converts the archive's persons for upload and lists those left out. `cloud` is what the account
 * holds: the upload replaces no person there with another one, or with a different version. Instead
 * it has the account's own version, because the service may drop whom an upload lacks.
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
  const cloudNamed = new Map(cloud.map((doc) => [doc.name, doc]));
  const kept = new Set<CloudPerson>();
  const docsOf = (groupId: number | null) =>
    persons.filter((person) => (person.groupId || null) === groupId).flatMap(take);

  function take(person: PersonRow): FateDocVo[] {
    const review = reviewPersonForUpload(person, groupIds);
    const dates = review.skip ? undefined : datesOf(person);
    const doc = cloudOf.get(person.uid);
    const held = doc ?? cloudNamed.get(nameOf(person));
    result.issues.push(...review.issues);
    if (!dates?.ok) {
      const { uid, name } = person;
      if (dates)
        result.issues.push({ uid, name: name ?? '', kind: 'skip', reason: '出生日期无法解析' });
      result.skipped++;
      if (held) kept.add(held);
      return [];
    }
    const isShared = comparison.sharedNames.has(nameOf(person));
    // The user has to choose a version first.
    const isOpen = changed.has(person.uid) || (held !== doc && !isShared);
    if (isOpen) result.differing++;
    else {
      result.pushed++;
      if (review.cleaned) result.cleaned++;
      sentNames.push(person.name ?? '');
    }
    // If several persons share a name, the account keeps the one that it has.
    if (held && (isOpen || isShared)) {
      kept.add(held);
      return [];
    }
    return [buildFateDoc(userId, person, review, dates, doc)];
  }

  const list = groups.map(({ id, groupName }) => ({ groupName, fateDocList: docsOf(id) }));
  if (persons.some(({ groupId }) => !groupId))
    list.push({ groupName: UNGROUPED_NAME, fateDocList: docsOf(null) });
  // Persons of a deleted group are only reported, not uploaded.
  persons.filter(({ groupId }) => groupId && !groupIds.has(groupId)).forEach(take);
  for (const doc of kept) addTo(list, doc.groupName, ...ownVersion(userId, doc));

  result.duplicates = duplicateNames(sentNames);
  return { groups: list, result };
}

/** Converts what the account holds, with the archive's version of the chosen persons. */
export function collectChosen(
  userId: string,
  cloud: readonly CloudPerson[],
  chosen: ReadonlyMap<CloudPerson, PersonRow>,
): FateGroup[] {
  const names = new Map(listGroups().map(({ id, groupName }) => [id, groupName]));
  const list: DocGroup[] = [];
  for (const doc of cloud) {
    const person = chosen.get(doc);
    if (!person) {
      addTo(list, doc.groupName, ...ownVersion(userId, doc));
      continue;
    }
    const review = reviewPersonForUpload(person, new Set(names.keys()));
    const numbered = { ...person, fateCode: doc.fateCode };
    const groupName = names.get(person.groupId ?? 0) ?? UNGROUPED_NAME;
    addTo(list, groupName, buildFateDoc(userId, numbered, review, datesOf(person), doc));
  }
  return list;
}

function addTo(list: DocGroup[], groupName: string, ...docs: FateDocVo[]): void {
  const group = list.find((one) => one.groupName === groupName);
  if (group) group.fateDocList.push(...docs);
  else list.push({ groupName, fateDocList: docs });
}

/** None if the account has no complete birth, which could not be sent. */
function ownVersion(userId: string, doc: CloudPerson): FateDocVo[] {
  const { ok, ...dates } = datesOf(doc);
  const { bazi: eightChar, remark, asSent } = doc;
  return ok ? [{ ...buildFateDoc(userId, doc, { eightChar, remark }, dates, doc), ...asSent }] : [];
}

function buildFateDoc(
  userId: string,
  person: PersonRow | CloudPerson,
  { eightChar, remark }: Pick<Review, 'eightChar' | 'remark'>,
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
    eightChar: eightChar || undefined,
    remark: (isShortRemark(person) ? remark : cloud?.remark) || undefined,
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
