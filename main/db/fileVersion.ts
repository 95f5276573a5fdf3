import type { Database } from 'better-sqlite3';

/** "Vond" in the header of a file. The older program leaves it empty but may count a `user_version`. */
const APPLICATION_ID = 0x566f6e64;

/**
 * Rises only with a change that older versions cannot read; a new table or column is none. The same
 * transaction then writes it as `user_version`, and the id above as `application_id`. Copy the file as
 * it was beforehand: the launcher starts an older version when the new one does not come up, and that
 * one will refuse the changed file.
 */
const FILE_VERSION = 0;

/** Reads only the header, so it also works when the tables make no sense to this version. */
export function refuseNewer(db: Database): void {
  const read = (name: string) => db.pragma(name, { simple: true }) as number;
  if (read('application_id') !== APPLICATION_ID || read('user_version') <= FILE_VERSION) return;
  throw new Error(
    '该数据库已由更高的版本使用，当前版本无法读取。请先更新本软件（也可到官网下载新版本），原有数据不受影响',
  );
}
