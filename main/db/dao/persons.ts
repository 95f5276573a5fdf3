import type {
  BirthRow,
  PersonChange,
  PersonRecord,
  PersonRow,
  PersonStatRow,
  StoredText,
} from '@vondrel/bridge';
import { getDb } from '../connection';
import { genUid, timeStamp } from '../stamps';
import { deleteNotesOf } from './notes';

type NewPerson = Omit<PersonRow, 'id'>;

export function listPersons(groupId?: number | null): PersonRow[] {
  const db = getDb();
  return groupId
    ? db
        .prepare<[number], PersonRow>(
          'select * from person_info where groupId = ? order by updateTime desc, id desc',
        )
        .all(groupId)
    : db
        .prepare<[], PersonRow>('select * from person_info order by updateTime desc, id desc')
        .all();
}

/** In the order of the exchange files. */
export function listPersonsByCreation(): PersonRow[] {
  return getDb().prepare<[], PersonRow>('select * from person_info order by createTime, id').all();
}

export function getPerson(uid: string): PersonRow | undefined {
  return getDb().prepare<[string], PersonRow>('select * from person_info where uid = ?').get(uid);
}

/** A writer for many persons; one whose uid is taken is left out. */
export function personWriter(): (person: NewPerson) => void {
  const insert = getDb().prepare(insertPerson('insert or ignore'));
  return (person) => void insert.run(person);
}

function insertPerson(insert: 'insert' | 'insert or ignore'): string {
  return `
    ${insert} into person_info
      (groupId, uid, name, gender, bornDate, bazi, dateType, monthType, city, longitude, latitude,
       remark, source, fateCode, createTime, updateTime)
    values
      (@groupId, @uid, @name, @gender, @bornDate, @bazi, @dateType, @monthType, @city, @longitude,
       @latitude, @remark, @source, @fateCode, @createTime, @updateTime)`;
}

export function addPerson(input: PersonRecord): PersonRow {
  return getPerson(personAdder()(input))!;
}

/** Returns a function that adds a person and returns the new uid; for many persons at once. */
export function personAdder(): (input: PersonRecord) => string {
  const insert = getDb().prepare(insertPerson('insert'));
  return (input) => {
    const now = timeStamp();
    const uid = genUid('u');
    const person: NewPerson = {
      ...filled(input),
      uid,
      source: 'new',
      fateCode: input.fateCode ?? '',
      createTime: now,
      updateTime: now,
    };
    insert.run(person);
    return uid;
  };
}

/** The fields that a page may set, those without value as the table holds them. */
function filled(input: PersonRecord) {
  return {
    groupId: input.groupId ?? null,
    name: input.name,
    gender: input.gender,
    bornDate: input.bornDate,
    bazi: input.bazi ?? '',
    dateType: input.dateType ?? 'EN',
    monthType: input.monthType ?? 'CUR_MONTH',
    city: input.city ?? '',
    longitude: input.longitude ?? null,
    latitude: input.latitude ?? null,
    remark: input.remark ?? '',
  };
}

/** A changed birth also deletes the statistics and pillars that were computed from it. */
export function updatePerson(uid: string, input: PersonChange): void {
  const db = getDb();
  const stored = getPerson(uid);
  if (!stored) return;
  const given = Object.fromEntries(
    Object.entries(input).filter(([, value]) => value !== undefined),
  );
  const next = { ...stored, ...(given as PersonChange) };

  const movedBirth =
    next.bornDate !== stored.bornDate ||
    next.dateType !== stored.dateType ||
    (next.longitude ?? null) !== stored.longitude;
  const movedLeap = (next.monthType === 'RUN') !== (stored.monthType === 'RUN');
  if ((movedBirth || movedLeap) && !input.bazi) next.bazi = '';

  db.transaction(() => {
    db.prepare(
      `update person_info set
         groupId = @groupId, name = @name, gender = @gender, bornDate = @bornDate, bazi = @bazi,
         dateType = @dateType, monthType = @monthType, city = @city, longitude = @longitude,
         latitude = @latitude, remark = @remark, updateTime = @updateTime
       where uid = @uid`,
    ).run({ ...filled(next), uid, updateTime: timeStamp() });
    if (movedBirth || next.monthType !== stored.monthType) deletePersonStats([uid]);
  })();
}

/**
 * After a chart was cast for a person whose eight characters were not known yet. When only the rule
 * for them has changed, the person keeps its place in the lists.
 */
export function updatePersonBazi(uid: string, bazi: string): void {
  getDb()
    .prepare(
      `update person_info
       set updateTime = iif(coalesce(bazi, '') = '', ?, updateTime), bazi = ? where uid = ?`,
    )
    .run(timeStamp(), bazi, uid);
}

/**
 * Stores the service's ids by uid; an empty one removes an id that belongs to somebody else.
 * `updateTime` stays, so that the persons keep their places in the lists.
 */
export function setPersonFateCodes(codes: ReadonlyMap<string, string>): void {
  const db = getDb();
  const set = db.prepare('update person_info set fateCode = ? where uid = ?');
  db.transaction(() => {
    for (const [uid, fateCode] of codes) set.run(fateCode, uid);
  })();
}

export function deletePerson(uid: string): void {
  const db = getDb();
  db.transaction(() => {
    dropWhatHangsOn([uid]);
    db.prepare('delete from person_info where uid = ?').run(uid);
  })();
}

/** Part of the deletion of a group, inside its transaction. */
export function deletePersonsOfGroup(groupId: number): void {
  const db = getDb();
  const persons = db.prepare<[number], { uid: string | null }>(
    'select uid from person_info where groupId = ?',
  );
  dropWhatHangsOn(persons.all(groupId).flatMap(({ uid }) => uid ?? []));
  db.prepare('delete from person_info where groupId = ?').run(groupId);
}

function dropWhatHangsOn(uids: string[]): void {
  deleteNotesOf(uids, timeStamp());
  deletePersonStats(uids);
}

export function upsertPersonStat(uid: string, mingDizhi: string, ziweiDizhi: string): void {
  statWriter()(uid, mingDizhi, ziweiDizhi);
}

function statWriter() {
  const upsert = getDb().prepare<StoredText[]>(
    `insert into person_stat (uid, mingDizhi, ziweiDizhi, updateTime) values (?, ?, ?, ?)
     on conflict(uid) do update set
       mingDizhi = excluded.mingDizhi, ziweiDizhi = excluded.ziweiDizhi,
       updateTime = excluded.updateTime`,
  );
  return (uid: string, mingDizhi: StoredText, ziweiDizhi: StoredText) =>
    void upsert.run(uid, mingDizhi, ziweiDizhi, timeStamp());
}

export function listPersonStats(): PersonStatRow[] {
  return getDb().prepare<[], PersonStatRow>('select * from person_stat').all();
}

function deletePersonStat(uid: string): void {
  deletePersonStats([uid]);
}

function deletePersonStats(uids: readonly string[]): void {
  const drop = getDb().prepare('delete from person_stat where uid = ?');
  for (const uid of uids) drop.run(uid);
}

const BIRTHS_AT_ONCE = 1000;

function listBirths(after: number, onlyIncomplete: boolean): BirthRow[] {
  const lacking = "and (coalesce(bazi, '') = '' or stat.uid is null)";
  return getDb()
    .prepare<[number, number], BirthRow>(
      `select person.id, person.uid, bornDate, dateType, monthType, longitude, bazi, mingDizhi, ziweiDizhi
       from person_info person left join person_stat stat on stat.uid = person.uid
       where person.id > ? ${onlyIncomplete ? lacking : ''} order by person.id limit ?`,
    )
    .all(after, BIRTHS_AT_ONCE);
}

/** The persons keep their places in the lists: nobody has changed them. */
function stateBirths(births: readonly BirthRow[]): void {
  const db = getDb();
  const setPillars = db.prepare(
    `update person_info set bazi = @bazi
     where uid = @uid and bornDate is @bornDate and dateType is @dateType
       and monthType is @monthType and longitude is @longitude`,
  );
  const setStat = statWriter();
  db.transaction(() => {
    for (const birth of births) {
      const { uid, mingDizhi, ziweiDizhi } = birth;
      if (setPillars.run(birth).changes > 0) setStat(uid, mingDizhi, ziweiDizhi);
    }
  })();
}

export const personHandlers = {
  listBirths,
  stateBirths,
  listPersons,
  getPerson,
  addPerson,
  updatePerson,
  updatePersonBazi,
  deletePerson,
  upsertPersonStat,
  listPersonStats,
  deletePersonStat,
};
