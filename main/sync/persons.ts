import { service } from '@vondrel/bridge';
import type { FateGroup, SyncPullResult, SyncPushResult } from '@vondrel/bridge';
import { request } from '../online/accountRequest';
import { readLocal } from '../online/localUser';
import { collectUpload } from './collectUpload';
import { mergeCloudFates } from './mergeCloudFates';

const TIMEOUT_MS = 30_000;
const PAGE_SIZE = 1000;

export async function syncPush(): Promise<SyncPushResult> {
  const { uid, token } = signedIn();
  const { groups, result } = collectUpload(uid);
  const input = { fateGroupList: groups };
  await request(service.sync.pushPersons, input, { token, timeoutMs: TIMEOUT_MS });
  return result;
}

export async function syncPull(): Promise<SyncPullResult> {
  const groups = await download(signedIn().token);
  const total = countOf(groups);
  return total === 0 ? { imported: 0, skipped: 0, total } : { ...mergeCloudFates(groups), total };
}

/** Goes on while a page is full; a service that knows no pages answers the same one again. */
async function download(token: string): Promise<FateGroup[]> {
  const groups: FateGroup[] = [];
  let before = '';
  for (let pageNumber = 1; ; pageNumber++) {
    const reply = await request(
      service.sync.pullPersons,
      { pageNumber, pageSize: PAGE_SIZE },
      { token, timeoutMs: TIMEOUT_MS },
    );
    const list = reply?.fateGroupList;
    const page = Array.isArray(list) ? list : [];
    const text = JSON.stringify(page);
    if (text === before) return groups;
    groups.push(...page);
    if (countOf(page) < PAGE_SIZE) return groups;
    before = text;
  }
}

const countOf = (groups: readonly FateGroup[]) =>
  groups.reduce((sum, { fateDocList }) => sum + (fateDocList?.length ?? 0), 0);

function signedIn() {
  const user = readLocal();
  if (!user) throw new Error('未登录，请先登录');
  return user;
}
