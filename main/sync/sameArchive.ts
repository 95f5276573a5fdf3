import { getDb } from '../db/connection';
import { sameLogin } from '../online/sameLogin';

/**
 * Call the returned function after each reply of the service. It throws if another archive was
 * opened or somebody else signed in meanwhile, because the reply belongs to neither of them.
 */
export function sameArchive(): () => void {
  const db = getDb();
  const isSameLogin = sameLogin();
  return () => {
    if (getDb() !== db) throw new Error('等待服务器期间换了命盘存储库，请重新同步');
    if (!isSameLogin()) throw new Error('等待服务器期间换了账号，请重新同步');
  };
}
