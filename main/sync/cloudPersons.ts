import type { FateDocVo, FateGroup, PersonRow, PersonVersion } from '@vondrel/bridge';
import { birthText, dayOf, hasHour } from './fateDates';
import { receivedBirth } from './unknownHour';

/** The service's group name for persons without a group. */
export const UNGROUPED_NAME = '未分组';

/** A person of the account in the archive's format. */
export interface CloudPerson extends PersonVersion {
  fateCode: string;
  groupName: string;
  bazi: string;
  /** What the account gets back as it was: the name with its blanks, and a mark of other programs. */
  asSent?: Pick<FateDocVo, 'fateName' | 'starMarking'>;
}

/** Skips persons without a group, a name or a birth. */
export function cloudPersonsOf(groups: readonly FateGroup[]): CloudPerson[] {
  return groups.flatMap(({ groupName, fateDocList }) => {
    const group = groupName?.trim();
    if (!group) return [];
    return (fateDocList ?? []).flatMap((doc) => {
      const isLunar = doc.dateType === 1;
      const name = doc.fateName?.trim();
      const sentBirth = isLunar ? doc.lunarDate : doc.solarDate;
      if (!name || !sentBirth) return [];
      const bornDate = receivedBirth(sentBirth, doc.eightChar ?? '');
      return {
        name,
        bornDate,
        gender: doc.gender === 0 ? 0 : 1,
        dateType: isLunar ? ('CN' as const) : ('EN' as const),
        monthType: doc.leapMonth === true ? ('RUN' as const) : ('NORMAL' as const),
        remark: doc.remark ?? '',
        fateCode: doc.fateCode?.trim() ?? '',
        groupName: group,
        bazi: hasHour(bornDate) ? (doc.eightChar ?? '') : '',
        asSent: { fateName: doc.fateName, starMarking: doc.starMarking ?? false },
      };
    });
  });
}

type Identity = Pick<PersonRow, 'name' | 'bornDate'>;

/**
 * The name alone may belong to several persons. With the same birth too, it is one person. Earlier
 * versions stored an unknown hour that they had received as 00:00.
 */
const identityOf = ({ name, bornDate }: Identity) =>
  JSON.stringify([nameOf({ name }), birthText(bornDate).replace(' 00:00', '')]);

const dayIdentityOf = ({ name, bornDate }: Identity) =>
  identityOf({ name, bornDate: dayOf(birthText(bornDate)) });

/** Another program may have stored a person without a name. */
export const nameOf = ({ name }: { name: string | null }): string => (name ?? '').trim();

/**
 * Matches persons by the service's id, else by name and birth, in any group. The id alone is not
 * enough: another account has other ids, and this computer may not have read them yet. The hour may
 * be known on one side only.
 */
export function matchPersons(
  cloud: readonly CloudPerson[],
  persons: readonly PersonRow[],
): Map<CloudPerson, PersonRow> {
  const numbers = new Set(cloud.map(({ fateCode }) => fateCode));
  const numbered = new Map<string, PersonRow>();
  const others = new Map<string, PersonRow[]>();
  for (const person of persons) {
    const { fateCode } = person;
    if (fateCode && numbers.has(fateCode) && !numbered.has(fateCode))
      numbered.set(fateCode, person);
    else {
      const key = identityOf(person);
      others.set(key, [...(others.get(key) ?? []), person]);
    }
  }
  const takeOther = (doc: CloudPerson) => others.get(identityOf(doc))?.shift();

  const found = new Map<CloudPerson, PersonRow>();
  const unknown: CloudPerson[] = [];
  for (const doc of cloud) {
    const person = numbered.get(doc.fateCode);
    if (!person) {
      unknown.push(doc);
      continue;
    }
    // The service identifies persons by name and may have given the id to another one of that name.
    const isNamesake = nameOf(person) === doc.name && identityOf(person) !== identityOf(doc);
    found.set(doc, (isNamesake && takeOther(doc)) || person);
  }
  for (const doc of unknown) {
    const person = takeOther(doc);
    if (person) found.set(doc, person);
  }
  const left = new Map([...others.values()].flat().map((one) => [dayIdentityOf(one), one]));
  for (const doc of unknown) {
    const person = found.has(doc) ? undefined : left.get(dayIdentityOf(doc));
    if (!person || (hasHour(person.bornDate) && hasHour(doc.bornDate))) continue;
    found.set(doc, person);
    left.delete(dayIdentityOf(doc));
  }
  return found;
}
