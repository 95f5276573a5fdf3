import { setImmediate } from 'node:timers/promises';
import type {
  FateGroup,
  PersonComparison,
  SettledDifference,
  SyncPullResult,
  SyncPushResult,
} from '@vondrel/bridge';
import { listPersons } from '../db/dao/persons';
import { countOf, signedInAccount } from './account';
import { assertAccount, isOfOtherAccount } from './archiveAccount';
import { cloudPersonsOf } from './cloudPersons';
import { collectUpload } from './collectUpload';
import { compare, differencesOf, isEmptied, strangersWithOneName } from './differences';
import { learnNumbers, mergeCloudFates } from './mergeCloudFates';
import { settle } from './settle';

export async function comparePersons(): Promise<PersonComparison> {
  const account = signedInAccount();
  const cloud = cloudPersonsOf(await account.download());
  const comparison = compare(cloud, listPersons());
  return {
    isOfOtherAccount: isOfOtherAccount(account.uid, cloud),
    isEmptied: isEmptied(comparison),
    differences: differencesOf(comparison, strangersWithOneName(comparison)),
  };
}

export async function syncPush(
  settled: SettledDifference[] = [],
  mayBeEmptied = false,
): Promise<SyncPushResult> {
  const account = signedInAccount();
  assertAccount(account.uid);
  const cloud = cloudPersonsOf(await settle(account, settled));
  const persons = listPersons();
  const matches = learnNumbers(cloud);
  // The upload would replace whatever the reply has left out.
  if (!mayBeEmptied && isEmptied({ persons, matches }))
    throw new Error('没有读到云端已有的命例，请重新上传');
  const { groups, result } = collectUpload(account.uid, cloud);
  const sent = listPersons();
  await account.upload(groups);
  try {
    // Reads the service's ids back, by which this computer recognises its own persons later. The user
    // may have corrected a name or a birth meanwhile, which the account doesn't have yet.
    learnNumbers(cloudPersonsOf(await account.download()), sent);
  } catch (error) {
    console.warn('[sync] 上传已完成，云端编号未能读回：', error);
  }
  return result;
}

export async function syncPull(settled: SettledDifference[] = []): Promise<SyncPullResult> {
  const account = signedInAccount();
  assertAccount(account.uid);
  const groups: FateGroup[] = await settle(account, settled);
  const total = countOf(groups);
  if (total === 0) return { imported: 0, skipped: 0, total, differing: 0 };
  const counts = mergeCloudFates(groups);
  // Lets other requests run in between.
  await setImmediate();
  const differing = differencesOf(compare(cloudPersonsOf(groups), listPersons())).length;
  return { ...counts, total, differing };
}
