/*
 * Stores the persons that an account syncs and hands them back page by page in their groups. A
 * push finds or creates each group and then replaces each person's row as a whole; a pull reads
 * the rows in group order and rebuilds the groups. The person is kept as JSON in `doc`, and the
 * other columns hold what the keys and joins need. A push runs in one transaction, so one refused
 * person undoes all of it.
 */
import { randomInt } from 'node:crypto';
import { service } from '@vondrel/bridge';
import type { FateDocVo, FateGroup } from '@vondrel/bridge';
import { pageOf } from '../lists';
import { answer, Refusal } from '../subject';
import type { Subject } from '../subject';

/**
 * Limits names and remarks. The refusals in `checkedName` spell out the number, so they must
 * change with it.
 */
const LONGEST = 200;
/** Empty if the calendar doesn't know the date. */
const BIRTH = /^(\d{4}-\d\d-\d\d \d\d:\d\d)?$/;

/** The persons that are synced to an account. Each name exists only once in it. */
export const archive: Subject = {
  tables: `
    create table if not exists fate_group (
      id integer primary key,
      accountId integer not null,
      groupName text not null,
      unique (accountId, groupName)
    );
    create table if not exists fate_doc (
      id integer primary key autoincrement,
      groupId integer not null references fate_group (id),
      accountId integer not null,
      fateName text not null,
      fateCode text not null,
      doc text not null,
      unique (accountId, fateName),
      unique (accountId, fateCode)
    );`,

  answers: [
    answer(service.sync.pushPersons, ({ db, input, user }) => {
      // An existing group is left as it is, so its id has to be looked up afterwards in either
      // case.
      const addGroup = db.prepare('insert or ignore into fate_group values (null, ?, ?)');
      const findGroup = db
        .prepare<[number, string], number>(
          'select id from fate_group where accountId = ? and groupName = ?',
        )
        .pluck();
      const findCode = db
        .prepare<[number, string], string>(
          'select fateCode from fate_doc where accountId = ? and fateName = ?',
        )
        .pluck();
      // A renamed person is sent with the old `fateCode`, so this also replaces the row with the
      // former name.
      const put = db.prepare('insert or replace into fate_doc values (null, ?, ?, ?, ?, ?)');
      for (const { groupName, fateDocList } of input.fateGroupList) {
        addGroup.run(user.id, groupName);
        const groupId = findGroup.get(user.id, groupName ?? '');
        for (const doc of fateDocList ?? []) {
          const name = checkedName(doc);
          // The sent code comes first, then the one stored under this name, then a new one. A
          // person pushed again without a code therefore keeps the old one.
          const code = doc.fateCode ?? findCode.get(user.id, name) ?? newCode();
          // The code also goes into the JSON, because a pull returns only that. A replaced row
          // gets a new id, so a person pushed again moves to the end of the group.
          put.run(groupId, user.id, name, code, JSON.stringify({ ...doc, fateCode: code }));
        }
      }
    }),

    answer(service.sync.pullPersons, ({ db, input, user }) => {
      const groups = new Map<string, FateDocVo[]>();
      // The first page names all groups, so that empty ones arrive too. Later pages name only the
      // groups of their own persons.
      if (Number(input.pageNumber) === 1) {
        const names = db
          .prepare<[number], string>(
            'select groupName from fate_group where accountId = ? order by id',
          )
          .pluck();
        for (const name of names.all(user.id)) groups.set(name, []);
      }
      // Pages count persons, so a group can span two. With a page size of 2 and groups of 3 and 1,
      // the second page holds one person of each.
      const { list } = pageOf<{ groupName: string; doc: string }>(
        db,
        { page: input.pageNumber, pageSize: input.pageSize },
        `select groupName, doc from fate_doc join fate_group on fate_group.id = groupId
         where fate_doc.accountId = @accountId order by groupId, fate_doc.id`,
        { accountId: user.id },
      );
      for (const { groupName, doc } of list) {
        const docs = groups.get(groupName) ?? [];
        docs.push(JSON.parse(doc) as FateDocVo);
        groups.set(groupName, docs);
      }
      const fateGroupList: FateGroup[] = [...groups].map(([groupName, fateDocList]) => ({
        groupName,
        fateDocList,
      }));
      return { fateGroupList };
    }),
  ],
};

function checkedName({ fateName, remark, eightChar, solarDate, lunarDate }: FateDocVo): string {
  if (!fateName?.trim() || fateName.length > LONGEST) throw new Refusal('命例姓名须为 1 到 200 字');
  if ((remark ?? '').length > LONGEST) throw new Refusal(`「${fateName}」的备注超过 200 字`);
  if (eightChar && eightChar.length !== 8) throw new Refusal(`「${fateName}」的八字不是 8 字`);
  // A missing or empty date passes, but one without hours and minutes is refused.
  if (!BIRTH.test(solarDate ?? '') || !BIRTH.test(lunarDate ?? ''))
    throw new Refusal(`「${fateName}」的出生时间不完整`);
  return fateName;
}

/**
 * Gives F and 13 digits, since the upper bound is excluded.
 */
const newCode = () => `F${randomInt(1e12, 1e13)}`;
