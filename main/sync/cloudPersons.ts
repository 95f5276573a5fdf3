import type { FateGroup, PersonRow, PersonVersion } from '@vondrel/bridge';
import { birthText } from './fateDates';

/** The service's name for being in no group. */
export const UNGROUPED_NAME = '未分组';

/** A person of the account in the form of the archive. */
export interface CloudPerson extends PersonVersion {
  fateCode: string;
  groupName: string;
  bazi: string;
}

/** Without those who lack a group, a name or a birth. */
export function cloudPersonsOf(groups: readonly FateGroup[]): CloudPerson[] {
  return groups.flatMap(({ groupName, fateDocList }) => {
    const group = groupName?.trim();
    if (!group) return [];
    return (fateDocList ?? []).flatMap((doc) => {
      const isLunar = doc.dateType === 1;
      const name = doc.fateName?.trim();
      const bornDate = isLunar ? doc.lunarDate : doc.solarDate;
      if (!name || !bornDate) return [];
      return {
        name,
        bornDate,
        gender: doc.gender === 0 ? 0 : 1,
        dateType: isLunar ? ('CN' as const) : ('EN' as const),
        monthType: doc.leapMonth === true ? ('RUN' as const) : ('NORMAL' as const),
        remark: doc.remark ?? '',
        fateCode: doc.fateCode?.trim() ?? '',
        groupName: group,
        bazi: doc.eightChar ?? '',
      };
    });
  });
}

/** Two persons may share a name, or be one who was typed in twice. */
const identityOf = ({ name, bornDate }: Pick<PersonRow, 'name' | 'bornDate'>) =>
  JSON.stringify([nameOf({ name }), birthText(bornDate)]);

/** Another program may have stored a person without a name. */
export const nameOf = ({ name }: { name: string | null }): string => (name ?? '').trim();

/**
 * Who is who: by the number of the service, else by name and birth, whatever the group. Another
 * account gives other numbers, and a computer may never have read its own.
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
    // The service goes by names, and may have given the number to a namesake.
    const isNamesake = nameOf(person) === doc.name && identityOf(person) !== identityOf(doc);
    found.set(doc, (isNamesake && takeOther(doc)) || person);
  }
  for (const doc of unknown) {
    const person = takeOther(doc);
    if (person) found.set(doc, person);
  }
  return found;
}
