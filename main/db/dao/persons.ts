import {
  BIRTH_FIELDS,
  type BirthRow,
  type PersonChange,
  type PersonRecord,
  type PersonRow,
  type PersonStatRow,
  type StoredText,
} from '@vondrel/bridge';
import { assigned, into } from '../columns';
import { getDb } from '../connection';
import { manyRows } from '../manyRows';
import { genUid, timeStamp } from '../stamps';
import { deleteNotesOf } from './notes';

type NewPerson = Omit<PersonRow, 'id'>;

/** Every column except `id`, with its default for a new person. */
const DEFAULTS: { [Column in keyof NewPerson]: NewPerson[Column] | null } = {
  groupId: null,
  uid: null,
  name: null,
  gender: null,
  bornDate: null,
  bazi: '',
  dateType: 'EN',
  monthType: 'CUR_MONTH',
  city: '',
  longitude: null,
  latitude: null,
  remark: '',
  source: 'new',
  fateCode: '',
  createTime: null,
  updateTime: null,
};
const COLUMNS = Object.keys(DEFAULTS) as (keyof NewPerson)[];
const INSERT = into('person_info', COLUMNS);
/** An edit never changes these columns, even if the page sends them. */
const FIXED: readonly string[] = ['uid', 'source', 'fateCode', 'createTime'];
const EDITED = COLUMNS.filter((column) => !FIXED.includes(column));

const filled = (person: Partial<NewPerson>) =>
  Object.fromEntries(COLUMNS.map((column) => [column, person[column] ?? DEFAULTS[column]]));

export function listPersons(groupId?: number | null): PersonRow[] {
  const [filter, ...values] = groupId ? ['where groupId = ?', groupId] : [''];
  const list = getDb().prepare<unknown[], PersonRow>(
    `select * from person_info ${filter} order by updateTime desc, id desc`,
  );
  return manyRows(list, ...values);
}

/** In the order of the exchange files. */
export function listPersonsByCreation(): PersonRow[] {
  return getDb().prepare<[], PersonRow>('select * from person_info order by createTime, id').all();
}

export function getPerson(uid: string): PersonRow | undefined {
  return getDb().prepare<[string], PersonRow>('select * from person_info where uid = ?').get(uid);
}

/**
 * Returns a function that inserts a person, for many at once. It skips a person whose uid exists.
 */
export function personWriter(): (person: NewPerson) => void {
  const insert = getDb().prepare(`insert or ignore ${INSERT}`);
  return (person) => void insert.run(person);
}

export function addPerson(input: PersonRecord): PersonRow {
  return getPerson(personAdder()({ ...input, groupId: presentGroup(input.groupId) }))!;
}

/**
 * Null if there is no such group. It may have been deleted in another window while the user filled
 * in the form, and a person of a deleted group would be listed in no group and never be uploaded.
 */
function presentGroup(id: number | null | undefined): number | null {
  const find = getDb().prepare<[unknown], number>('select id from person_group where id = ?');
  return find.pluck().get(id ?? null) ?? null;
}

/** Returns a function that adds a person and returns the new uid; for many persons at once. */
export function personAdder(): (input: PersonRecord) => string {
  const insert = getDb().prepare(`insert ${INSERT}`);
  return (input) => {
    const now = timeStamp();
    const uid = genUid('u');
    insert.run(filled({ ...input, uid, source: 'new', createTime: now, updateTime: now }));
    return uid;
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

  const moved = BIRTH_FIELDS.filter((field) => next[field] !== stored[field]);
  const isOtherLeap = (next.monthType === 'RUN') !== (stored.monthType === 'RUN');
  const isOtherBirth = moved.some((field) => field !== 'monthType' || isOtherLeap);
  if (isOtherBirth && !input.bazi) next.bazi = '';

  db.transaction(() => {
    db.prepare(`update person_info set ${assigned(EDITED)} where uid = @uid`).run({
      ...filled({ ...next, groupId: presentGroup(next.groupId) }),
      uid,
      updateTime: timeStamp(),
    });
    if (moved.length > 0) deletePersonStats([uid]);
  })();
}

/**
 * Stores the pillars that casting a chart has given. If the person had pillars already, only the
 * rule for them has changed, so the person keeps its place in the lists.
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

/** Runs inside the transaction that deletes the group. */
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

function deletePersonStats(uids: readonly string[]): void {
  const drop = getDb().prepare('delete from person_stat where uid = ?');
  for (const uid of uids) drop.run(uid);
}

const BIRTHS_AT_ONCE = 1000;

function listBirths(after: number, onlyIncomplete: boolean): BirthRow[] {
  const lacking = "and (coalesce(bazi, '') = '' or stat.uid is null)";
  return getDb()
    .prepare<[number, number], BirthRow>(
      `select person.id, person.uid, bazi, ${BIRTH_FIELDS.join(', ')}, mingDizhi, ziweiDizhi
       from person_info person left join person_stat stat on stat.uid = person.uid
       where person.id > ? ${onlyIncomplete ? lacking : ''} order by person.id limit ?`,
    )
    .all(after, BIRTHS_AT_ONCE);
}

/**
 * Stores computed pillars and branches, except for a birth that has changed since. `updateTime`
 * stays, so that the persons keep their places in the lists.
 */
function stateBirths(births: readonly BirthRow[]): void {
  const db = getDb();
  const isSame = BIRTH_FIELDS.map((field) => `and ${field} is @${field}`).join(' ');
  const setPillars = db.prepare(`update person_info set bazi = @bazi where uid = @uid ${isSame}`);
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
  deletePersonStat: (uid: string) => deletePersonStats([uid]),
};
