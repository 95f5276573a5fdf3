import type { FateGroup, PersonRow, SettledDifference } from '@vondrel/bridge';
import { getDb } from '../db/connection';
import { listPersons, updatePerson } from '../db/dao/persons';
import type { Account } from './account';
import { cloudPersonsOf, nameOf } from './cloudPersons';
import type { CloudPerson } from './cloudPersons';
import { collectChosen } from './collectUpload';
import { compare, differencesOf, strangersWithOneName } from './differences';
import { learnNumbers } from './mergeCloudFates';

type Pair = [CloudPerson, PersonRow];

/** Carries out the user's choices and returns what the account holds afterwards. */
export async function settle(
  account: Account,
  settled: readonly SettledDifference[],
): Promise<FateGroup[]> {
  const groups = await account.download();
  if (settled.length === 0) return groups;

  const cloud = cloudPersonsOf(groups);
  const persons = listPersons();
  const open = stillOpen(cloud, persons, settled);
  const chosenHere = open
    .filter(({ holds }) => holds === 'local')
    .flatMap(({ uid, fateCode, cloud: { name } }): Pair[] => {
      const person = persons.find((one) => one.uid === uid);
      // The service may leave out the id, but keeps only one person per name.
      const doc = cloud.find((one) => one.fateCode === fateCode && one.name === name);
      return person && doc ? [[doc, person]] : [];
    });
  const fromHere = new Map(withFreeNames(chosenHere, cloud));
  // Without the pillars: the other computer may have computed them by other rules.
  getDb().transaction(() => {
    for (const { uid, holds, cloud: version } of open)
      if (holds === 'cloud') updatePerson(uid, version);
  })();
  if (fromHere.size === 0) return groups;
  const sent = listPersons();
  await account.upload(collectChosen(account.uid, cloud, fromHere));
  const uploaded = await account.download();
  // The user may have corrected a name or a birth meanwhile, which the account doesn't have yet.
  learnNumbers(cloudPersonsOf(uploaded), sent);
  return uploaded;
}

/** Drops choices about versions that have changed since the user saw them. */
function stillOpen(
  cloud: readonly CloudPerson[],
  persons: readonly PersonRow[],
  settled: readonly SettledDifference[],
): SettledDifference[] {
  const comparison = compare(cloud, persons);
  const open = new Set(
    differencesOf(comparison, strangersWithOneName(comparison)).map((one) => JSON.stringify(one)),
  );
  return settled.filter(({ holds: _, ...difference }) => open.has(JSON.stringify(difference)));
}

/** An upload would replace a person who already has the new name, so such pairs are left out. */
function withFreeNames(pairs: readonly Pair[], cloud: readonly CloudPerson[]): Pair[] {
  const moved = new Set(pairs.map(([doc]) => doc));
  const taken = new Set(cloud.filter((doc) => !moved.has(doc)).map(({ name }) => name));
  const free = pairs.filter(([, person]) => !taken.has(nameOf(person)));
  return free.length === pairs.length ? free : withFreeNames(free, cloud);
}
