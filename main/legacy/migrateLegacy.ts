/*
 * Copies groups, persons, notes and the star table from an older database into the open one and
 * reports how many rows went through. Everything runs in one transaction on the current database,
 * while the older one is opened read-only. The groups go first, because persons are linked through
 * the new group ids collected there. A failing step adds a message and lets the others go on; an
 * error that ends the transaction undoes them all.
 */
import { realpathSync } from 'node:fs';
import type { DateType, MigrationReport, MonthType } from '@vondrel/bridge';
import type Database from 'better-sqlite3';
import { into } from '../db/columns';
import { getCurrentDbPath, getDb } from '../db/connection';
import { BRANCHES } from '../db/dao/brightness';
import { addGroup, listGroups } from '../db/dao/groups';
import { personWriter } from '../db/dao/persons';
import { openArchive } from '../db/openArchive';
import { genUid, timeStamp } from '../db/stamps';

/**
 * A column that the older table doesn't have reads as undefined, which the defaults below rely on.
 */
type OldRow = Record<string, string | number | null | undefined>;

const NOTHING = { personsMigrated: 0, groupsMigrated: 0, notesMigrated: 0, miaowangMigrated: 0 };

/** Copies an older database into the current one; `errors` lists what failed. */
export function migrateLegacy(dbPath: string): MigrationReport {
  const report: MigrationReport = {
    found: true,
    dbPath,
    ...NOTHING,
    errors: [],
  };
  let old: Database.Database;
  try {
    old = openOld(dbPath);
  } catch (err) {
    // Nothing has been written at this point, so the report keeps its zeros.
    report.errors.push(`打开旧库失败: ${String(err)}`);
    return report;
  }
  try {
    getDb().transaction(() => copyAll(old, report))();
  } catch (err) {
    // Steps that had finished have already set their counts, but their rows are rolled back with
    // the rest.
    Object.assign(report, NOTHING);
    report.errors.push(`事务失败: ${String(err)}`);
  } finally {
    old.close();
  }
  // Also reached after a failed transaction, so the user has some groups to choose from either
  // way.
  if (listGroups().length === 0) ['家人', '朋友', '客户'].forEach(addGroup);
  return report;
}

function openOld(dbPath: string): Database.Database {
  const current = getCurrentDbPath();
  // Real paths are compared, so the current database is also recognized through a link. A missing
  // file throws here already, and the caller reports it like any other failure to open.
  if (current && realpathSync(dbPath) === realpathSync(current)) {
    throw new Error('该文件正是当前使用的数据库');
  }
  return openArchive(dbPath, { readonly: true, fileMustExist: true });
}

function copyAll(old: Database.Database, report: MigrationReport): void {
  const db = getDb();
  const now = timeStamp();
  // From the id of a group in the older database to its id in the current one.
  const groupIds = new Map<unknown, number>();

  // Copies one table row by row and returns how many rows went through. If the third of five rows
  // fails, the first two stay copied and the result is 2. The table name becomes part of the SQL,
  // as it can't be a parameter, so pass only fixed names.
  const step = (failure: string, table: string, copy: (row: OldRow) => void): number => {
    let count = 0;
    try {
      for (const row of old.prepare<[], OldRow>(`select * from ${table}`).iterate()) {
        copy(row);
        count++;
      }
    } catch (err) {
      // A full disk ends the whole transaction, not only this step.
      if (!db.inTransaction) throw err;
      report.errors.push(`${failure}: ${String(err)}`);
    }
    return count;
  };

  const insertGroup = db.prepare(
    'insert or ignore into person_group (groupName, createTime, updateTime) values (?, ?, ?)',
  );
  report.groupsMigrated = step('分组迁移失败', 'person_group', (row) => {
    const { lastInsertRowid } = insertGroup.run(
      row['groupName'] ?? '',
      row['createTime'] ?? now,
      row['updateTime'] ?? now,
    );
    groupIds.set(row['id'], Number(lastInsertRowid));
  });

  const insertPerson = personWriter();
  // A group id that was not copied, such as 99 without a group 99, gives a person without a group.
  // The uid needs `||`, because an empty one has to be replaced as well as a missing one.
  report.personsMigrated = step('命盘迁移失败', 'person_info', (row) =>
    insertPerson({
      groupId: groupIds.get(row['groupId']) ?? null,
      uid: text(row['uid']) || genUid('u'),
      name: text(row['name']),
      gender: Number(row['gender'] ?? 1),
      bornDate: text(row['bornDate']),
      bazi: text(row['bazi']),
      dateType: (row['dateType'] ?? 'EN') as DateType,
      monthType: (row['monthType'] ?? 'CUR_MONTH') as MonthType,
      city: text(row['city']),
      longitude: null,
      latitude: null,
      remark: text(row['remark']),
      source: 'legacy',
      fateCode: null,
      createTime: text(row['createTime'] ?? now),
      updateTime: text(row['updateTime'] ?? now),
    }),
  );

  const insertNote = db.prepare(
    'insert or ignore into mingpan_note (personUid, note, createTime, updateTime) values (?, ?, ?, ?)',
  );
  report.notesMigrated = step('批注迁移失败', 'mingpan_note', (row) => {
    // Notes marked as deleted are left behind. Where the older table has no such column, the value
    // is undefined and the note is copied.
    if (row['deleted'] === 1) return;
    insertNote.run(
      text(row['personUid']),
      text(row['note']),
      row['createTime'] ?? now,
      row['updateTime'] ?? now,
    );
  });

  const insertStar = db.prepare(
    `insert or ignore ${into('star_miaowang_table', ['starCode', ...BRANCHES])}`,
  );
  report.miaowangMigrated = step('庙旺表迁移失败', 'star_miaowang_table', (row) => {
    // One value for each branch, under the column's name; a missing one becomes an empty text.
    const words = BRANCHES.map((branch) => [branch, text(row[branch])]);
    insertStar.run({ starCode: text(row['starCode']), ...Object.fromEntries(words) });
  });
}

/**
 * Null and undefined become an empty text, while 0 stays "0".
 */
function text(value: string | number | null | undefined): string {
  return String(value ?? '');
}
