import { closeSync, fstatSync, lstatSync, openSync, readSync } from 'node:fs';
import Database from 'better-sqlite3';

/**
 * Opens a database file that somebody else may have made. Only this function opens files in the main
 * process: SQLite obeys the files that lie beside a database and runs what is written into its
 * tables.
 */
export function openSafely(path: string, options?: Database.Options): Database.Database {
  const db = new Database(path, options);
  try {
    // SQLite follows links, so it knows best which file it has opened. It has read nothing yet.
    const [main] = db.pragma('database_list') as { file: string }[];
    refuseFilesBeside(main!.file);
    db.pragma('trusted_schema = off');
    db.pragma('foreign_keys = off');
    db.pragma('ignore_check_constraints = on');
    db.pragma('cell_size_check = on');
    return db;
  } catch (err) {
    db.close();
    throw err;
  }
}

/**
 * Throws if SQLite would change another file than the database. It deletes the file that a journal
 * names, whatever it is, and overwrites a file to which a log is linked.
 */
function refuseFilesBeside(file: string): void {
  for (const path of [`${file}-journal`, `${file}-wal`, `${file}-shm`]) {
    const found = lstatSync(path, { throwIfNoEntry: false });
    if (!found) continue;
    // Some backup programs link files, too, and a log may hold the latest changes. A copy keeps them.
    if (!found.isFile() || found.nlink > 1)
      throw new Error(
        `数据库旁的这个文件与别处的文件相连，打开数据库会改写那个文件。请把它复制一份，用副本替换它后再试：${path}`,
      );
    if (path.endsWith('-journal') && namesFile(path))
      throw new Error(`数据库旁有一个可能有害的文件，会删除其他文件。请把它移走后再试：${path}`);
  }
}

/** The last bytes of a journal that names another file. Neither we nor the older program do that. */
const NAMES_FILE = Buffer.from('d9d505f920a163d7', 'hex');

function namesFile(journal: string): boolean {
  const end = Buffer.alloc(NAMES_FILE.length);
  const file = openSync(journal, 'r');
  try {
    const { size } = fstatSync(file);
    // A journal that another program is just beginning is empty, and then starts with these bytes.
    if (size > end.length) readSync(file, end, 0, end.length, size - end.length);
  } finally {
    closeSync(file);
  }
  return end.equals(NAMES_FILE);
}
