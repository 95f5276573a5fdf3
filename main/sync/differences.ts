import type { PersonDifference, PersonRow, PersonVersion } from '@vondrel/bridge';
import { matchPersons, nameOf } from './cloudPersons';
import type { CloudPerson } from './cloudPersons';
import { birthText, isBirthText } from './fateDates';
import { isShortRemark, SERVER_LIMITS } from './reviewPerson';

/** The archive beside what the account holds. */
export interface Comparison {
  persons: readonly PersonRow[];
  cloud: readonly CloudPerson[];
  matches: ReadonlyMap<CloudPerson, PersonRow>;
  /** Several persons here bear these names, of whom the service keeps one. */
  sharedNames: ReadonlySet<string>;
}

export function compare(cloud: readonly CloudPerson[], persons: readonly PersonRow[]): Comparison {
  const seen = new Set<string>();
  const sharedNames = new Set<string>();
  for (const name of persons.map(nameOf)) (seen.has(name) ? sharedNames : seen).add(name);
  return { persons, cloud, matches: matchPersons(cloud, persons), sharedNames };
}

/**
 * Who is not the same here and in the account. Namesakes are left out: the service keeps one of them,
 * and the others would differ for ever.
 */
export function differencesOf(
  { matches, sharedNames }: Comparison,
  namesakes: readonly [CloudPerson, PersonRow][] = [],
): PersonDifference[] {
  return [...matches, ...namesakes].flatMap(([doc, person], n) => {
    const local = versionOf(person);
    const remote = versionOf(doc);
    const isSent =
      local.name !== '' &&
      person.name.length <= SERVER_LIMITS.fateName &&
      isBirthText(local.bornDate);
    if (!isSent || sharedNames.has(local.name)) return [];
    // A long remark stays here, and the account keeps its own.
    if (!isShortRemark(person)) remote.remark = local.remark;
    if (JSON.stringify(local) === JSON.stringify(remote)) return [];
    const isNamesake = n >= matches.size;
    return { uid: person.uid, fateCode: doc.fateCode, isNamesake, local, cloud: remote };
  });
}

/**
 * For the service, which goes by names, they are one person. They may be: who was corrected before this
 * computer knew his number is found by neither number nor birth.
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
