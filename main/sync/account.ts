import { service } from '@vondrel/bridge';
import type { FateGroup } from '@vondrel/bridge';
import { requestAs } from '../online/requestAs';
import type { ExchangeOptions } from '../online/exchange';
import { readLocal } from '../online/localUser';
import { sameLogin } from '../online/sameLogin';
import { readStoredToken } from '../online/tokens';

const TIMEOUT_MS = 30_000;
const PAGE_SIZE = 1000;

/** The persons in the account of the signed-in user. */
export interface Account {
  uid: string;
  download: () => Promise<FateGroup[]>;
  upload: (groups: FateGroup[]) => Promise<void>;
}

export function signedInAccount(): Account {
  const user = readLocal();
  if (!user) throw new Error('未登录，请先登录');
  const checkSame = sameAccount();
  const options = () => {
    checkSame();
    // Another request may have renewed the login.
    return { token: readStoredToken(), timeoutMs: TIMEOUT_MS };
  };
  return {
    uid: user.uid,
    async download() {
      const groups = await downloadAll(options);
      checkSame();
      return groups;
    },
    async upload(fateGroupList) {
      await requestAs(service.sync.pushPersons, { fateGroupList }, options());
    },
  };
}

/**
 * Call the returned function after each reply of the service. It throws if somebody else has signed
 * in meanwhile.
 */
export function sameAccount(): () => void {
  const isSame = sameLogin();
  return () => {
    if (!isSame()) throw new Error('等待服务器期间换了账号，请重新同步');
  };
}

/** Reads pages until one isn't full. A service without paging sends the same page again. */
async function downloadAll(options: () => ExchangeOptions): Promise<FateGroup[]> {
  const groups: FateGroup[] = [];
  let before = '';
  for (let pageNumber = 1; ; pageNumber++) {
    const { fateGroupList: page } = await requestAs(
      service.sync.pullPersons,
      { pageNumber, pageSize: PAGE_SIZE },
      options(),
    );
    const text = JSON.stringify(page);
    if (text === before) return groups;
    groups.push(...page);
    if (countOf(page) < PAGE_SIZE) return groups;
    before = text;
  }
}

export const countOf = (groups: readonly FateGroup[]): number =>
  groups.reduce((sum, { fateDocList }) => sum + (fateDocList?.length ?? 0), 0);
