/*
 * Tests groups, persons, notes, snapshots and the brightness table together against a real
 * database file, since a change to one of them often has effects in the others. Each test starts
 * with a new archive in a temporary folder and a clock that stands still. Tests about order or
 * about `updateTime` move that clock by hand between steps, because rows written at the same
 * moment would get equal stamps.
 */
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDb } from '../connection';
import { initDbAt } from '../opening';
import { tempStore } from '../tempStore';
import { addGroup, deleteGroup, groupHandlers, listGroups, reorderGroups } from './groups';
import { getMiaoWangTable, upsertMiaoWangRows } from './brightness';
import { deleteNote, listAllNotes, listNoteCounts, listNotes, saveNote } from './notes';
import {
  addPerson,
  deletePerson,
  getPerson,
  listPersonStats,
  listPersons,
  personHandlers,
  setPersonFateCodes,
  updatePerson,
  updatePersonBazi,
  upsertPersonStat,
} from './persons';
import { listSnapshots, touchSnapshot } from './snapshots';

let store: ReturnType<typeof tempStore>;
/**
 * The fields that these tests state for a new person; the rest comes from the defaults.
 */
const born = { name: '甲', gender: 1, bornDate: '1990-01-05 08:30' };

beforeEach(() => {
  // Only `Date` is faked, so real timers go on working. Month 9 is October, which gives the stamp
  // 2026-10-08 04:05:06 until a test moves the clock.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 9, 8, 4, 5, 6) });
  vi.spyOn(console, 'info').mockReturnValue();
  store = tempStore();
  initDbAt(join(store.temp, 'a.db'));
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  store.remove();
});

test('there are at most ten groups, in the order that the user gave them', () => {
  // Five more names reach the limit of ten, so a new archive begins with five groups.
  for (const name of ['六', '七', '八', '九', '十']) addGroup(name);
  expect(() => addGroup('十一')).toThrow('最多创建 10 个分组');
  // Reversed, so that the new order differs from the one in which the groups were created.
  const ids = listGroups()
    .map(({ id }) => id)
    .reverse();
  reorderGroups(ids);
  expect(listGroups().map(({ id, sortOrder }) => [id, sortOrder])).toEqual(
    ids.map((id, at) => [id, at]),
  );
  // Eight groups with the sort orders 2 to 9 remain. If a new group were numbered by the count, it
  // would get 8 and not come last.
  deleteGroup(ids[0]!);
  deleteGroup(ids[1]!);
  expect(addGroup('十一')).toMatchObject({
    groupName: '十一',
    createTime: '2026-10-08 04:05:06',
  });
  expect(listGroups().at(-1)?.groupName).toBe('十一');
});

test('two groups cannot have names that look the same, but such a pair in an archive stays', () => {
  expect(groupHandlers.addGroup('客戶')).toEqual({ ok: false, error: '分组「客戶」已存在' });
  // Plain SQL goes past the check in `addGroup` and so makes the pair that an archive may contain.
  getDb().exec("insert into person_group (groupName) values ('客戶')");
  const { id } = listGroups().find(({ groupName }) => groupName === '客戶')!;
  const rename = (name: string) => groupHandlers.renameGroup(id, name);
  // A name that another group has is refused, but a group may keep its own name even while a
  // similar one exists. Otherwise such a group could not be saved unchanged.
  expect([rename('朋友'), rename('客戶')]).toMatchObject([{ ok: false }, { ok: true }]);
  expect(rename('老客戶')).toEqual({ ok: true });
});

test('a new person gets a uid, and defaults for what was not given', () => {
  // Longitude 0 is a real place. Defaults replace just null and undefined, so the 0 must not
  // become null.
  const person = addPerson({ ...born, groupId: 2, longitude: 0 });
  expect(person).toEqual({
    ...born,
    id: 1,
    uid: expect.stringMatching(`^u_${Date.now().toString(36)}_[0-9a-z]{6}$`),
    groupId: 2,
    bazi: '',
    dateType: 'EN',
    monthType: 'CUR_MONTH',
    city: '',
    longitude: 0,
    latitude: null,
    remark: '',
    source: 'new',
    fateCode: '',
    createTime: '2026-10-08 04:05:06',
    updateTime: '2026-10-08 04:05:06',
  });
});

// Each case gives an edit, then the pillars and the number of statistics rows that are left. A
// changed birth field deletes the statistics, but the pillars go only if the birth is really
// another one: from CUR_MONTH to NORMAL the text differs, yet neither is RUN, so the pillars stay.
// Pillars that come with the edit are kept as given.
test.each([
  ['a new name', { name: '乙' }, { bazi: '己巳丁丑', stats: 1 }],
  [
    'the same birth',
    { bornDate: born.bornDate, longitude: undefined },
    { bazi: '己巳丁丑', stats: 1 },
  ],
  ['another birth', { bornDate: '1990-01-06 08:30' }, { bazi: '', stats: 0 }],
  ['another calendar', { dateType: 'CN' }, { bazi: '', stats: 0 }],
  ['a leap month', { monthType: 'RUN' }, { bazi: '', stats: 0 }],
  ['a month that is no leap month either', { monthType: 'NORMAL' }, { bazi: '己巳丁丑', stats: 0 }],
  ['a birth place', { longitude: 120 }, { bazi: '', stats: 0 }],
  [
    'another birth with its characters',
    { bornDate: '1990-01-06 08:30', bazi: '庚午' },
    { bazi: '庚午', stats: 0 },
  ],
] as const)('an edit with %s', (_, change, { bazi, stats }) => {
  const { uid } = addPerson({ ...born, bazi: '己巳丁丑', remark: '记', city: '北京' });
  upsertPersonStat(uid, '子', '午');
  updatePerson(uid, change);
  // Remark and city were not part of any edit and must survive it.
  expect(getPerson(uid)).toMatchObject({ bazi, remark: '记', city: '北京' });
  expect(listPersonStats()).toHaveLength(stats);
});

test('an edit clears fields that are null or empty; with an unknown uid it does nothing', () => {
  const { uid } = addPerson({ ...born, groupId: 1, remark: '记', city: '北京', longitude: 116.4 });
  // Null counts as given, unlike undefined, and is then replaced by the column's default: the city
  // becomes '' while the longitude stays null.
  updatePerson(uid, { groupId: null, remark: '', city: null, longitude: null });
  expect(getPerson(uid)).toMatchObject({ groupId: null, remark: '', city: '', longitude: null });
  expect(() => updatePerson('u_none', { name: '乙' })).not.toThrow();
  expect(listPersons()).toHaveLength(1);
});

test('the last changed person comes first; storing an id of the service does not count', () => {
  const [a, b] = [addPerson(born), addPerson({ ...born, name: '乙' })];
  vi.setSystemTime(Date.now() + 1000);
  // If this changed `updateTime`, both persons would have the same time after the next line, and 乙
  // would come first by its higher id.
  setPersonFateCodes(new Map([[b!.uid, 'F1']]));
  // These are the first pillars of 甲, so its time is renewed and it moves to the top.
  updatePersonBazi(a!.uid, '己巳');
  expect(listPersons(0).map(({ name, fateCode }) => name + fateCode)).toEqual(['甲', '乙F1']);
  vi.setSystemTime(Date.now() + 1000);
  // Now 乙 gets its first pillars and goes ahead. The later change to 甲 replaces existing pillars,
  // so it must not take the place back.
  updatePersonBazi(b!.uid, '庚午');
  vi.setSystemTime(Date.now() + 1000);
  // The pillars were known already; only the rule for them has changed.
  updatePersonBazi(a!.uid, '戊辰');
  expect(listPersons(0).map(({ name, bazi }) => name + bazi)).toEqual(['乙庚午', '甲戊辰']);
});

test('deleting a group deletes its persons and empties their notes', () => {
  const [a, b, other] = [
    addPerson({ ...born, groupId: 1 }),
    addPerson({ ...born, groupId: 1 }),
    addPerson({ ...born, groupId: 2 }),
  ] as const;
  for (const { uid } of [a, b, other]) {
    upsertPersonStat(uid, '子', '午');
    touchSnapshot(uid, 'ziwei', 'sanhe');
  }
  // This note is deleted before the group is, so its time must stay at 04:05:06 when the other
  // notes are emptied at 04:05:11.
  deleteNote(saveNote(a.uid, '早已删除')!.id);
  saveNote(a.uid, '一');
  saveNote(b.uid, '二');
  saveNote(other.uid, '三');
  vi.setSystemTime(Date.now() + 5000);

  deleteGroup(1);
  expect(listPersons().map(({ uid }) => uid)).toEqual([other.uid]);
  expect(listPersonStats().map(({ uid }) => uid)).toEqual([other.uid]);
  expect(listSnapshots().map(({ personUid }) => personUid)).toEqual([other.uid]);
  expect(listNoteCounts()).toEqual([{ personUid: other.uid, count: 1 }]);
  // Deleted notes remain as rows with an empty text and the mark 1.
  expect(
    listAllNotes().map(({ note, deleted, updateTime }) => [note, deleted, updateTime]),
  ).toEqual([
    ['', 1, '2026-10-08 04:05:06'],
    ['', 1, '2026-10-08 04:05:11'],
    ['', 1, '2026-10-08 04:05:11'],
    ['三', 0, '2026-10-08 04:05:06'],
  ]);
  // Dialogs that were opened before the deletion still offer the group.
  updatePerson(other.uid, { groupId: 1 });
  const late = addPerson({ ...born, groupId: 1 });
  // Both are stored without a group, because the id is looked up among the existing groups before
  // saving.
  expect([late.groupId, getPerson(other.uid)?.groupId]).toEqual([null, null]);

  deletePerson(other.uid);
  // The list for a person leaves out deleted notes, while the list of all notes still has the four
  // rows.
  expect(listNotes(other.uid)).toEqual([]);
  expect(listAllNotes()).toHaveLength(4);
});

test('a chart that is opened again moves to the top', () => {
  // Twelve are more than the default limit of ten, so both the limit and an explicit larger one
  // can be seen.
  const persons = Array.from({ length: 12 }, () => addPerson(born));
  for (const { uid } of persons) touchSnapshot(uid, 'ziwei', 'sanhe');
  vi.setSystemTime(Date.now() + 1000);
  // The person's row is updated instead of a second one being added, so the total stays twelve.
  // Without the later time, the first person would be last by id.
  touchSnapshot(persons[0]!.uid, 'char8', 'feixing');
  expect(listSnapshots()).toHaveLength(10);
  expect(listSnapshots(50)).toHaveLength(12);
  expect(listSnapshots(1)).toMatchObject([
    { personUid: persons[0]!.uid, shushuId: 'char8', panType: 'feixing', name: '甲' },
  ]);
});

test('a star has one row of brightness words', () => {
  const row = {
    starCode: 'S_ZI_WEI',
    zi: '平',
    chou: '庙',
    yin: '',
    mao: '',
    chen: '',
    si: '',
    wu: '',
    wei: '',
    shen: '',
    you: '',
    xu: '',
    hai: '旺',
  };
  upsertMiaoWangRows([row]);
  upsertMiaoWangRows([{ ...row, zi: '陷' }]);
  // The second call changes the existing row, so the id is still 1.
  const changed = [{ ...row, id: 1, zi: '陷' }];
  expect(getMiaoWangTable()).toEqual(changed);
  // An object can't be bound as a value, so the second row throws. The first row, with 平, must
  // then be undone as well, and the table keeps 陷.
  const broken = { ...row, starCode: 'S_TIAN_JI', zi: {} as string };
  expect(() => upsertMiaoWangRows([row, broken])).toThrow();
  expect(getMiaoWangTable()).toEqual(changed);
});

test('pillars and branches are stored for many at once, except for a birth changed meanwhile', () => {
  const { listBirths, stateBirths } = personHandlers;
  const same = addPerson(born);
  const changed = addPerson({ ...born, longitude: 120 });
  // Starts after id 0 and takes the persons who lack pillars or statistics, here both.
  const births = listBirths(0, true);
  expect(births).toHaveLength(2);
  // The birth changes between reading and storing, as when a user edits a person while the pillars
  // are being computed.
  updatePerson(changed.uid, { longitude: 87 });
  vi.setSystemTime(Date.now() + 60_000);
  stateBirths(
    births.map((birth) => ({ ...birth, bazi: '己巳', mingDizhi: '子', ziweiDizhi: '午' })),
  );

  // Even a minute later `updateTime` is the old one; only the pillars differ.
  expect(getPerson(same.uid)).toEqual({ ...same, bazi: '己巳' });
  expect(listPersonStats()).toMatchObject([{ uid: same.uid, mingDizhi: '子', ziweiDizhi: '午' }]);
  // The person with the changed longitude got neither pillars nor statistics, and so is listed as
  // incomplete again.
  expect(listBirths(0, true).map(({ uid }) => uid)).toEqual([changed.uid]);
  // The given id itself is excluded, so the last id of one portion can be passed to get the next.
  expect(listBirths(same.id, false)).toHaveLength(1);
});
