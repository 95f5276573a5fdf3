import type { PersonDifference, PersonRow, PersonVersion } from '@vondrel/bridge';
import { matchPersons, nameOf } from './cloudPersons';
import type { CloudPerson } from './cloudPersons';
import { birthText, hasHour, isBirthText } from './fateDates';
import { isShortRemark, SERVER_LIMITS } from './reviewPerson';

/** The archive's persons compared with those in the account. */
export interface Comparison {
  persons: readonly PersonRow[];
  cloud: readonly CloudPerson[];
  matches: ReadonlyMap<CloudPerson, PersonRow>;
  /** Names that several persons here share. The service keeps only one person per name. */
  sharedNames: ReadonlySet<string>;
}

export function compare(cloud: readonly CloudPerson[], persons: readonly PersonRow[]): Comparison {
  const seen = new Set<string>();
  const sharedNames = new Set<string>();
  for (const name of persons.map(nameOf)) (seen.has(name) ? sharedNames : seen).add(name);
  return { persons, cloud, matches: matchPersons(cloud, persons), sharedNames };
}

/**
 * Whether the account has nobody of those who were uploaded from here. It was emptied, or its reply
 * was not complete.
 */
export function isEmptied({ persons, matches }: Pick<Comparison, 'persons' | 'matches'>): boolean {
  const wasUploaded = ({ fateCode }: PersonRow) => Boolean(fateCode);
  return persons.some(wasUploaded) && ![...matches.values()].some(wasUploaded);
}

/**
 * Persons whose data differ here and in the account. Shared names are left out: the service keeps
 * only one of these persons, so the others would always differ.
 */
export function differencesOf(
  { matches, sharedNames }: Comparison,
  namesakes: readonly [CloudPerson, PersonRow][] = [],
): PersonDifference[] {
  return [...matches, ...namesakes].flatMap(([doc, person], n) => {
    const isNamesake = n >= matches.size;
    const local = versionOf(person);
    const remote = versionOf(doc);
    const isSent =
      local.name !== '' &&
      person.name.length <= SERVER_LIMITS.fateName &&
      isBirthText(local.bornDate);
    if (!isSent || sharedNames.has(local.name)) return [];
    // A long remark is not uploaded, so it doesn't count as a difference.
    if (!isShortRemark(person)) remote.remark = local.remark;
    // Nor does an hour that only this computer knows.
    if (!isNamesake && !hasHour(remote.bornDate)) remote.bornDate += local.bornDate.slice(10);
    if (JSON.stringify(local) === JSON.stringify(remote)) return [];
    return { uid: person.uid, fateCode: doc.fateCode, isNamesake, local, cloud: remote };
  });
}

/**
 * Pairs that only have the same name. The service treats them as one person, and they may be: a
 * person who was corrected before this computer knew the id matches by neither id nor birth.
 */
export function strangersWithOneName({
  cloud,
  persons,
  matches,
}: Comparison): [CloudPerson, PersonRow][] {
  const known = new Set(matches.values());
  const strangers = new Map(
    persons.filter((person) => !known.has(person)).map((person) => [nameOf(person), person]),
  );
  return cloud.flatMap((doc) => {
    const person = matches.has(doc) ? undefined : strangers.get(doc.name);
    return person ? [[doc, person]] : [];
  });
}

function versionOf({
  name,
  gender,
  bornDate,
  dateType,
  monthType,
  remark,
}: PersonRow | CloudPerson): PersonVersion {
  const isLunar = dateType === 'CN';
  return {
    name: name.trim(),
    gender: gender === 0 ? 0 : 1,
    bornDate: birthText(bornDate),
    dateType: isLunar ? 'CN' : 'EN',
    monthType: isLunar && monthType === 'RUN' ? 'RUN' : 'NORMAL',
    remark: (remark ?? '').trim(),
  };
}
