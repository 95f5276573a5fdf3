import type { Database } from 'better-sqlite3';

/**
 * "Vond", which marks our files once `FILE_VERSION` is above 0. The older program leaves this field
 * empty but may have a `user_version` of its own.
 */
const APPLICATION_ID = 0x566f6e64;

/**
 * Raise it only for a change that older versions can't read; a new table or column isn't one.
 *
 * `prepare` in `opening.ts` then has to make the change before it creates missing tables. The same
 * transaction stores this number as `user_version` and the id above as `application_id`, in new
 * files too. An existing file is copied before the change, with `createPrivate` and `vacuum into`:
 * if the new version doesn't start, the launcher starts an older one, which refuses the changed file
 * and can only open the copy.
 */
const FILE_VERSION = 0;

/** Reads only the header, so it also works if this version doesn't know the tables. */
export function refuseNewer(db: Database): void {
  const read = (name: string) => db.pragma(name, { simple: true }) as number;
  if (read('application_id') !== APPLICATION_ID || read('user_version') <= FILE_VERSION) return;
  throw new Error(
    '该数据库已由更高的版本使用，当前版本无法读取。请先更新本软件（也可到官网下载新版本），原有数据不受影响',
  );
}
