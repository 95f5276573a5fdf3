/*
 * Checks how persons travel between the local archive and an account, and what happens when the
 * two disagree. `collectUpload` turns stored persons into documents, `mergeCloudFates` takes
 * documents in, and `compare` pairs both sides so that `differencesOf` can list what the user must
 * decide. `settle` then carries out the choices. Most tests pass documents directly from one
 * function to the next; the last one runs `syncPush` against a replaced `fetch`. Each test has its
 * own temporary database.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { FateDocVo, FateGroup, PersonRecord } from '@vondrel/bridge';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDb } from '../db/connection';
import { addGroup, listGroups } from '../db/dao/groups';
import {
  addPerson,
  deletePerson,
  getPerson,
  listPersons,
  personAdder,
  updatePerson,
} from '../db/dao/persons';
import { initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import { persistLocal } from '../online/localUser';
import type { Account } from './account';
import { cloudPersonsOf } from './cloudPersons';
import type { CloudPerson } from './cloudPersons';
import { collectUpload } from './collectUpload';
import { compare, differencesOf } from './differences';
import { learnNumbers, mergeCloudFates } from './mergeCloudFates';
import { syncPush } from './persons';
import { settle } from './settle';

let store: ReturnType<typeof tempStore>;

beforeEach(() => {
  vi.spyOn(console, 'info').mockReturnValue();
  store = tempStore();
  initDbAt(join(store.temp, 'a.db'));
});
afterEach(() => {
  vi.restoreAllMocks();
  // The last test replaces `fetch` and an environment variable, which must not leak into other
  // tests.
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  store.remove();
});

/**
 * The fixture `doc` further down has the same name and birth but gender 0. The two are therefore
 * recognised as one person who differs, and tests that want no difference set gender 0 here.
 */
const born: PersonRecord = { name: '甲', gender: 1, bornDate: '1990-01-05 08:30' };

/** Adds a person and returns the document that is uploaded for them, with the issues found. */
function upload(person: Partial<PersonRecord>) {
  personAdder()({ ...born, ...person });
  const { groups, result } = collectUpload('u1');
  // The document is undefined if the last group has none, as when the person is skipped.
  return { doc: groups.at(-1)?.fateDocList?.[0], ...result };
}

test('a birth in a leap month is sent in both calendars, with a positive month', () => {
  const lunar = { bornDate: '2020-04-01 12:00', dateType: 'CN', monthType: 'RUN' } as const;
  // The leap month is told by `leapMonth` and the month stays 04, while the solar date is 23 May.
  // Plain and ideographic spaces are removed from the eight characters without raising an issue.
  expect(upload({ ...lunar, bazi: '庚子 辛巳\u3000丙戌 甲午', remark: '闰月生' })).toMatchObject({
    pushed: 1,
    cleaned: 1,
    issues: [],
    doc: {
      userId: 'u1',
      dateType: 1,
      leapMonth: true,
      lunarDate: '2020-04-01 12:00',
      solarDate: '2020-05-23 12:00',
      eightChar: '庚子辛巳丙戌甲午',
      remark: '闰月生',
    },
  });
});

// Some faults keep a person back, others only leave out a field. A name of nothing but spaces
// counts as missing, and 201 characters are one too many. The incomplete chart has 6 characters
// without spaces, so it is dropped but the person is still sent. 1990-13-40 has the expected form
// and raises no issue, unlike 1990-01.
test.each<[string, Partial<PersonRecord>, { sent: boolean; reasons: string[] }]>([
  [
    'no name',
    { name: ' \u3000' },
    { sent: false, reasons: ['缺少姓名（云端按姓名匹配，空名会互相覆盖）'] },
  ],
  ['a long name', { name: '甲'.repeat(201) }, { sent: false, reasons: ['姓名超过 200 字'] }],
  [
    'half a chart and a long remark',
    { bazi: '庚子 辛巳 丙戌', remark: '注'.repeat(201) },
    {
      sent: true,
      reasons: [
        '八字不是 8 字（去掉空白后 6 字），本次未同步八字',
        '备注超过 200 字，本次未同步备注',
      ],
    },
  ],
  [
    'a place',
    { city: '新疆乌鲁木齐', longitude: 87.617, latitude: 43.793 },
    { sent: true, reasons: ['出生地只在本机，在别处下拉后要重新选，紫微盘才相同'] },
  ],
  ['half a date', { bornDate: '1990-01' }, { sent: false, reasons: ['出生日期无法解析'] }],
  ['a date of no calendar', { bornDate: '1990-13-40' }, { sent: true, reasons: [] }],
  ['a group that is gone', { groupId: 99 }, { sent: false, reasons: ['所在分组已不存在'] }],
])('the review of a person with %s', (_what, person, { sent, reasons }) => {
  const { doc, pushed, skipped, issues } = upload(person);
  // The person is counted exactly once, as either pushed or skipped.
  expect([pushed, skipped]).toEqual(sent ? [1, 0] : [0, 1]);
  expect(issues.map(({ reason }) => reason)).toEqual(reasons);
  // Neither field may be present: `??` moves on to the remark only if there is no chart.
  expect(doc?.eightChar ?? doc?.remark).toBeUndefined();
});

test('shared names are reported, the most frequent first', () => {
  const groupId = listGroups()[0]!.id;
  for (const name of ['乙', '乙', '丙', '丙', '丙', '丁']) addPerson({ ...born, name, groupId });
  // 丙 occurs three times and 乙 twice, which makes 2 names and 5 persons. 丁 is unique and not
  // counted.
  expect(collectUpload('u1').result.duplicates).toEqual({
    groups: 2,
    count: 5,
    samples: [
      { name: '丙', n: 3 },
      { name: '乙', n: 2 },
    ],
  });
});

const doc: FateDocVo = { fateName: '甲', solarDate: born.bornDate, gender: 0, fateCode: 'F1' };
const merge = (groupName: string, ...fateDocList: FateDocVo[]) =>
  mergeCloudFates([{ groupName, fateDocList }]);

test('a download recognises a known person, who keeps all data and gets the id', () => {
  const { uid } = addPerson({ ...born, remark: '本机' });
  // A person who is recognised counts as skipped, not as imported. The second document has another
  // name but the same id, so it adds nobody either.
  expect(merge('未分组', doc, { ...doc, fateName: '改名' }, { fateName: '无生辰' })).toEqual({
    imported: 0,
    skipped: 2,
  });
  // Only the id is taken over. Name, gender and remark stay as they are here, although the
  // document says gender 0.
  expect(listPersons()).toMatchObject([
    { uid, name: '甲', gender: 1, remark: '本机', fateCode: 'F1' },
  ]);
  // The person is matched by id in any group, and the group that was renamed is not created again.
  expect(merge('旧组名', doc)).toEqual({ imported: 0, skipped: 1 });
  expect(listGroups()).toHaveLength(5);
});

test('a birth that another program stored in its own format is recognised', () => {
  for (const bornDate of ['1990-1-5 8:30', '1990-01-05 08:30:00']) {
    const name = bornDate;
    addPerson({ ...born, name, bornDate });
    // The id is different each time and unknown here, so the person can be recognised only by name
    // and birth, whatever the padding or seconds.
    expect(merge('未分组', { ...doc, fateName: name, fateCode: name }).imported).toBe(0);
  }
});

test('births with and without an hour arrive as they were', () => {
  const lunar = { dateType: 'CN', monthType: 'RUN' } as const;
  // The pairs differ only in whether the hour is known or in the chart. That is what has to
  // survive the way to the account and back.
  const persons: Partial<PersonRecord>[] = [
    { bornDate: '1975-03-09' },
    // Builds before 1.0.0 stored the pillar of noon.
    { bornDate: '1975-03-09', bazi: '乙卯己卯甲寅庚午' },
    { bornDate: '1975-03-09 00:00' },
    { bornDate: '1975-03-09 00:00', bazi: '乙卯己卯甲寅庚午' },
    // By true solar time, in the west of China.
    { bornDate: '1975-03-09 00:00', bazi: '乙卯己卯癸丑癸亥' },
    { bornDate: '1975-03-09 12:00', bazi: '乙卯己卯甲寅庚午' },
    { bornDate: '2020-04-01', ...lunar },
    { bornDate: '2020-04-01 00:00', ...lunar },
  ];
  // The position serves as the name, so the persons can be put back in order after the download.
  persons.forEach((person, n) => addPerson({ ...born, ...person, name: `${n}` }));
  const { groups } = collectUpload('u1');
  const sent = groups.flatMap(({ fateDocList }) => fateDocList ?? []);
  // Both calendars are sent with a time even if the hour is unknown, so '1975-03-09' and
  // '1975-03-09 00:00' look alike by date.
  for (const { solarDate, lunarDate } of sent)
    for (const date of [solarDate, lunarDate]) expect(date).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d$/);
  // While the originals are still here, each must be recognised and none may seem changed.
  expect(mergeCloudFates(groups)).toEqual({ imported: 0, skipped: persons.length });
  expect(differencesOf(compare(cloudPersonsOf(groups), listPersons()))).toEqual([]);

  // With the archive emptied, the same documents have to build the persons from scratch.
  for (const { uid } of listPersons()) deletePerson(uid);
  mergeCloudFates(groups);
  const arrived = listPersons().sort((one, other) => Number(one.name) - Number(other.name));
  // An unknown hour must come back without a time and not as midnight.
  expect(arrived.map(({ bornDate }) => bornDate)).toEqual(persons.map(({ bornDate }) => bornDate));
  // Without an hour there is no chart, and a stored pillar of noon is dropped. For midnight, that
  // pillar is replaced by the one of midnight, 甲子. The chart by true solar time ends in 癸亥 and
  // arrives unchanged, because it was not derived from the clock time.
  expect(arrived.map(({ bazi }) => bazi)).toEqual([
    '',
    '',
    '乙卯己卯甲寅甲子',
    '乙卯己卯甲寅甲子',
    '乙卯己卯癸丑癸亥',
    '乙卯己卯甲寅庚午',
    '',
    '庚子辛巳丙寅戊子',
  ]);
});

// A time of 00:00 in the account counts as an unknown hour here. If only the local side knows the
// hour, it is sent without a question. If only the account knows it, the user is asked and the
// account keeps its version. In the last row the days differ: the question shows the account's day
// with the local hour, 08:30, so that only the day stands out, but the account gets its own 00:00
// back.
test.each<[here: string, account: string, asked: string[], sent: string]>([
  // Builds before 1.0.0 sent only the date.
  ['1990-01-05', '1990-01-05', [], '1990-01-05 00:00'],
  ['1990-01-05', '1990-01-05 00:00', [], '1990-01-05 00:00'],
  ['1990-01-05 00:00', '1990-01-05 00:00', [], '1990-01-05 00:00'],
  ['1990-01-05 08:30', '1990-01-05 00:00', [], '1990-01-05 08:30'],
  ['1990-01-05', '1990-01-05 08:30', ['1990-01-05 08:30'], '1990-01-05 08:30'],
  ['1990-01-06 08:30', '1990-01-05 00:00', ['1990-01-05 08:30'], '1990-01-05 00:00'],
])('born %s here and %s in the account', (bornDate, solarDate, asked, sent) => {
  // The id and gender are those of `doc`, so the birth is all that can differ.
  addPerson({ ...born, gender: 0, bornDate, fateCode: 'F1' });
  const cloud = cloudPersonsOf([{ groupName: '客户', fateDocList: [{ ...doc, solarDate }] }]);
  const open = differencesOf(compare(cloud, listPersons()));
  expect(open.map((one) => one.cloud.bornDate)).toEqual(asked);
  // Groups without persons are part of the upload as well and are left out here.
  const [group] = collectUpload('u1', cloud).groups.filter(
    ({ fateDocList }) => fateDocList?.length,
  );
  expect(group?.fateDocList).toMatchObject([{ solarDate: sent, fateCode: 'F1' }]);
});

test('a person is recognised without an id if the hour is known on one side only', () => {
  addPerson(born);
  // The local person has no id, so name and day decide, and 00:00 doesn't contradict 08:30.
  expect(merge('未分组', { ...doc, solarDate: '1990-01-05 00:00' }).imported).toBe(0);
  // Now both hours are known, 08:30 and 10:00, so this is somebody else with the same name.
  expect(merge('未分组', { ...doc, fateCode: 'F2', solarDate: '1990-01-05 10:00' }).imported).toBe(
    1,
  );
});

test('new persons are added in their groups, as far as there is room for more groups', () => {
  // There is no gender in this document, and the person is stored with gender 1. The name arrives
  // without the spaces around it.
  const lunar = { dateType: 1, leapMonth: true, lunarDate: '2020-04-01 12:00' };
  expect(merge('新组', { fateName: ' 乙 ', ...lunar }, doc)).toEqual({ imported: 2, skipped: 0 });
  const group = listGroups().find(({ groupName }) => groupName === '新组');
  // The newest person comes first, so 甲, who was added second, leads the list.
  expect(listPersons(group?.id)).toMatchObject([
    { name: '甲', gender: 0, dateType: 'EN', monthType: 'NORMAL' },
    { name: '乙', gender: 1, dateType: 'CN', monthType: 'RUN', bornDate: '2020-04-01 12:00' },
  ]);
  // On a traditional page, the two names look the same.
  merge('客戶', { ...doc, fateName: '丁', fateCode: '' });
  const client = listGroups().find(({ groupName }) => groupName === '客户');
  expect(listPersons(client?.id)).toMatchObject([{ name: '丁' }]);
  // Ten groups are the limit. Each name is the present number of groups, so no two of these are
  // the same.
  while (listGroups().length < 10) addGroup(`${listGroups().length}`);
  merge('第十一组', { ...doc, fateName: '丙', fateCode: '' });
  // The person is more important than the group: without room for an eleventh one, they are stored
  // without a group.
  expect(listPersons()[0]).toMatchObject({ name: '丙', groupId: null });
});

test('what was added before a failure stays', () => {
  // Makes SQLite refuse the second of three persons, so that the merge fails halfway.
  getDb().exec(`create trigger stop before insert on person_info when new.name = '乙'
    begin select raise(abort, '坏了'); end`);
  // Each document has its own id, otherwise they would be taken for the same person.
  const docs = ['甲', '乙', '丙'].map((fateName) => ({ ...doc, fateName, fateCode: fateName }));
  expect(() => merge('未分组', ...docs)).toThrow('坏了');
  // 甲 is not rolled back, and 丙 is never reached.
  expect(listPersons().map(({ name }) => name)).toEqual(['甲']);
});

/** What the account holds after an upload of `docs`. */
const cloudOf = (...docs: FateDocVo[]) =>
  cloudPersonsOf([{ groupName: '客户', fateDocList: docs.map((one) => ({ ...doc, ...one })) }]);
/**
 * Describes each document as name, birth and remark, sorted because the order of groups doesn't
 * matter. `join` turns a missing remark into nothing, which explains the space at the end of the
 * expected lines.
 */
const sentBy = (cloud: CloudPerson[]) => {
  const { groups, result } = collectUpload('u1', cloud);
  const docs = groups.flatMap(({ fateDocList }) => fateDocList ?? []);
  const told = docs.map(({ fateName, solarDate, remark }) => [fateName, solarDate, remark]);
  return { docs: told.map((parts) => parts.join(' ')).sort(), result };
};

test('another account has other ids for the same persons, and a namesake may get theirs', () => {
  // The id comes from another account, where it meant the same person.
  const same = addPerson({ ...born, fateCode: 'OLD' });
  const [one, other] = [
    addPerson({ ...born, name: '乙', fateCode: 'F2' }),
    addPerson({ ...born, name: '乙', bornDate: '1991-02-03 10:00' }),
  ];
  // Name and birth outweigh a stored id. 甲 trades `OLD` for `F1`. `F2` belongs to the 乙 born in
  // 1991, so it moves there, and the one who had it is left without an id.
  learnNumbers(cloudOf({}, { fateName: '乙', fateCode: 'F2', solarDate: '1991-02-03 10:00' }));
  expect([same, one, other].map((person) => getPerson(person!.uid)?.fateCode)).toEqual([
    'F1',
    '',
    'F2',
  ]);
});

test('an upload does not replace other or corrected persons in the account', () => {
  const long = '注'.repeat(201);
  // The remark is too long to send, so the account's own remark, 云端, goes back with the person
  // instead of being lost.
  addPerson({ ...born, gender: 0, remark: long, fateCode: 'F1' });
  // Linked by `F2` but born a day later than in the account, which makes it a question for the
  // user.
  addPerson({ ...born, name: '改', bornDate: '1990-01-06 08:30', fateCode: 'F2' });
  // Has the name but not the birth of a person in the account. The service matches by name, so
  // sending this one would overwrite the other.
  addPerson({ ...born, name: '重名', bornDate: '1970-01-06 08:30' });
  // Two pairs of namesakes. The account knows one 双, so the 双 born in 1951 is held back, while
  // both persons named 对 are new to it and are sent.
  for (const bornDate of ['1950-01-05 08:30', '1951-01-05 08:30'])
    for (const name of ['双', '对']) addPerson({ ...born, name, bornDate });
  const cloud = cloudOf(
    { remark: '云端' },
    { fateName: '改', fateCode: 'F2' },
    { fateName: '重名', fateCode: 'F3' },
    { fateName: '双', fateCode: 'F4', solarDate: '1950-01-05 08:30' },
  );
  const { docs, result } = sentBy(cloud);
  // Of those who differ or share a name, the account gets its own version again.
  expect(docs).toEqual([
    '双 1950-01-05 08:30 ',
    '对 1950-01-05 08:30 ',
    '对 1951-01-05 08:30 ',
    '改 1990-01-05 08:30 ',
    '甲 1990-01-05 08:30 云端',
    '重名 1990-01-05 08:30 ',
  ]);
  expect(result).toMatchObject({ pushed: 5, differing: 2, duplicates: { count: 4 } });
  // Only the person linked by id can be asked about. 重名 has no id and another birth, so it is not
  // seen as a version of the one in the account.
  const asked = differencesOf(compare(cloud, listPersons()));
  expect(asked).toMatchObject([{ fateCode: 'F2', local: { name: '改' }, cloud: { gender: 0 } }]);
});

test('the choices of the user are carried out, unless a version has changed since', async () => {
  const persons = ['本机', '云端', '又改', '占名'].map((name, n) =>
    addPerson({ ...born, name, fateCode: `F${n}`, bazi: '己巳丁丑丙戌壬辰' }),
  );
  // The ids match, but names, gender and the day pillar of the chart differ, so all four persons
  // become questions.
  const docs: FateDocVo[] = persons.map(({ fateCode }, n) => ({
    fateCode: fateCode!,
    fateName: `旧${n}`,
    eightChar: '己巳丁丑丁亥壬辰',
  }));
  const groups = [{ groupName: '客户', fateDocList: docs.map((one) => ({ ...doc, ...one })) }];
  // Somebody else in the account already has the name that the fourth person would bring along.
  groups[0]!.fateDocList.push({ ...doc, fateName: '占名', fateCode: 'F9' });
  const settled = differencesOf(compare(cloudPersonsOf(groups), listPersons())).map((one) => ({
    ...one,
    holds: one.local.name === '云端' ? ('cloud' as const) : ('local' as const),
  }));
  expect(settled).toHaveLength(4);
  // Happens after the question was put, so the choice refers to a version that no longer exists.
  updatePerson(persons[2]!.uid, { name: '再改' });

  const upload = vi.fn<Account['upload']>().mockResolvedValue();
  await settle({ uid: 'u1', download: async () => groups, upload }, settled);
  const sent = upload.mock.calls[0]![0].flatMap(({ fateDocList }) => fateDocList ?? []);
  // Only `F0` changes in the account. For `F1` the account's version was chosen, the choice for
  // `F2` is out of date, and the name wanted for `F3` is taken by `F9`. These go back as they
  // were, because leaving them out or renaming them could affect others.
  expect(sent.map(({ fateCode, fateName }) => `${fateCode} ${fateName}`)).toEqual([
    'F0 本机',
    'F1 旧1',
    'F2 旧2',
    'F3 旧3',
    'F9 占名',
  ]);
  expect(persons.map(({ uid }) => getPerson(uid)?.name)).toEqual(['本机', '旧1', '再改', '占名']);
  // The chosen version brings its name and gender, but the local chart stays, with 丙戌 and not 丁亥
  // as its day.
  expect(getPerson(persons[1]!.uid)).toMatchObject({ gender: 0, bazi: '己巳丁丑丙戌壬辰' });
});

test('a choice changes its own person, even if the service leaves out the ids', async () => {
  for (const name of ['甲', '乙']) addPerson({ ...born, name });
  // Removes the id that `doc` would provide, so a choice has to find its person without one.
  const fateDocList = ['甲', '乙'].map((fateName) => ({ ...doc, fateName, fateCode: undefined }));
  const groups = [{ groupName: '客户', fateDocList }];
  const open = differencesOf(compare(cloudPersonsOf(groups), listPersons()));
  // Both persons differ in gender, but only one choice is passed on. 甲 must keep gender 1.
  const settled = open
    .filter(({ local }) => local.name === '乙')
    .map((one) => ({ ...one, holds: 'cloud' as const }));
  await settle({ uid: 'u1', download: async () => groups, upload: vi.fn() }, settled);
  const genders = listPersons().map(({ name, gender }) => `${name}${gender}`);
  expect(genders.sort()).toEqual(['乙0', '甲1']);
});

test('a name that is corrected during the first upload stays the same person', async () => {
  vi.stubEnv('VDL_API_ENV', 'local');
  // The folder has to exist before the login is stored in it.
  mkdirSync(store.userData);
  persistLocal({ uid: 'u1', phone: '', nickname: '云', avatarUrl: '', token: 'login' });
  const { uid } = addPerson({ ...born, gender: 0 });
  let held: FateGroup[] = [];
  // Plays the service: each request is answered with what it holds, and only an upload changes
  // that.
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    if (url.endsWith('batchImportUserFate')) {
      const sent = (JSON.parse(body as string) as { fateGroupList: FateGroup[] }).fateGroupList;
      // Gives `F1` to a person who comes without an id. An id that was sent wins, because it is
      // spread in afterwards.
      held = sent.map((group) => ({
        ...group,
        fateDocList: group.fateDocList?.map((one) => ({ fateCode: 'F1', ...one })),
      }));
      // The document with the name 甲 has been sent, but its answer has not arrived. The new id
      // must still reach this person, who no longer has the name it was given for.
      updatePerson(uid, { name: '乙' });
    }
    return Response.json({ code: 200, data: { fateGroupList: held } });
  });
  await syncPush();
  // Without the id, the next run would take 乙 for a new person and add them beside 甲.
  expect(getPerson(uid)).toMatchObject({ name: '乙', fateCode: 'F1' });
  // The user is asked which name holds.
  expect(await syncPush()).toMatchObject({ pushed: 0, differing: 1 });
  expect(cloudPersonsOf(held)).toMatchObject([{ name: '甲', fateCode: 'F1' }]);
});
