import type {
  DuplicateNames,
  FateDocVo,
  FateGroup,
  PersonRow,
  SyncPushResult,
} from '@vondrel/bridge';
import { listGroups } from '../db/dao/groups';
import { listPersons } from '../db/dao/persons';
import { datesOf } from './fateDates';
import type { FateDates } from './fateDates';
import { reviewPersonForUpload } from './reviewPerson';
import type { Review } from './reviewPerson';

/** The service's name for being in no group. */
export const UNGROUPED_NAME = '未分组';

/** Every person of the archive in the form of the service, and what had to stay behind. */
export function collectUpload(userId: string): { groups: FateGroup[]; result: SyncPushResult } {
  const result: SyncPushResult = { pushed: 0, skipped: 0, cleaned: 0, issues: [] };
  const sentNames: string[] = [];
  const groups = listGroups();
  const groupIds = new Set(groups.map(({ id }) => id));
  const persons = listPersons();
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
    result.pushed++;
    if (review.cleaned) result.cleaned++;
    sentNames.push(person.name ?? '');
    return [buildFateDoc(userId, person, review, dates)];
  }

  const list: FateGroup[] = groups.map(({ id, groupName }) => ({
    groupName,
    fateDocList: docsOf(id),
  }));
  if (persons.some(({ groupId }) => !groupId))
    list.push({ groupName: UNGROUPED_NAME, fateDocList: docsOf(null) });
  // Persons whose group is gone are only told of.
  persons.filter(({ groupId }) => groupId && !groupIds.has(groupId)).forEach(take);

  result.duplicates = duplicateNames(sentNames);
  return { groups: list, result };
}

function buildFateDoc(
  userId: string,
  person: PersonRow,
  { eightChar, remark }: Review,
  { solarDate, lunarDate }: FateDates,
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
    remark,
  };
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
