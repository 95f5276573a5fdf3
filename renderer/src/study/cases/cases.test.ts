import type { PersonRow } from '@vondrel/bridge';
import { expect, test, vi } from 'vitest';
import { birthOfRow } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { fakePage } from '../../lib/fakePage';
import { createBoundCases } from './boundCases';
import {
  type CaseCtx,
  citedName,
  dayText,
  isSameCase,
  momentText,
  studySentCases,
} from './caseCtx';
import { caseOfTab } from './caseOfTab';
import { caseOfPerson } from './makeCase';
import { decidePanelReset, plateKeyOf, shortHash } from './plateFollowing';
import { caseOfDesc, citedOfDesc, descOfCase } from './storedCase';
import { buildChatMeta, normalizeCaseSnapshot, parseChatMeta } from './studyMeta';

const rules = { settings: {}, miaoWangMap: {} };
const row = { uid: 'u1', name: '张三', gender: 1, bornDate: '1984-02-04 23:30' } as PersonRow;

test.each([
  ['[]', 0, true],
  ['[null,{"name":"甲"}]', 1, true],
  ['{"cases":[{"name":"甲"}]}', 1, true],
  ['{"cases":[],"ref":false}', 0, false],
  ['{"cases":{},"ref":false}', 0, true],
  ['null', 0, true],
  ['{', 0, true],
])('the stored cases %s', (text, count, ref) => {
  const meta = parseChatMeta(text);
  expect([meta.cases.length, meta.ref]).toEqual([count, ref]);
});

test('a snapshot keeps only fields of the right type', () => {
  expect(normalizeCaseSnapshot({ docText: ' ', at: '', person: [] })).toBeUndefined();
  expect(normalizeCaseSnapshot({ at: 'x', person: 'y' })).toEqual({ at: 'x' });
});

test('a person is a Zi Wei case under every type but 八字, and without a birth has no chart', () => {
  expect(caseOfPerson(row, 'qimen', rules)).toMatchObject({ system: 'ziwei', chart: {} });
  expect(caseOfPerson(row, 'bazi', rules)).toMatchObject({
    system: 'bazi',
    baziText: '甲子 丙寅 戊辰 壬子',
    chart: null,
  });
  const unborn = caseOfPerson({ ...row, bornDate: '' }, 'ziwei', rules);
  expect([unborn.chart, unborn.person]).toEqual([null, undefined]);
});

test('a lunar birthday is never shown as a solar date', () => {
  const lunar = { ...row, bornDate: '1990-05-03 08:00', dateType: 'CN', monthType: 'RUN' } as const;
  expect(dayText(caseOfPerson(lunar, 'ziwei', rules))).toBe('农历1990-闰05-03');
  expect(dayText(caseOfPerson(row, 'ziwei', rules))).toBe('1984-02-04');
});

test('a person without an hour is not shown as born at 12:00', () => {
  const person = birthOfRow({ ...row, bornDate: '1984-02-04' })!;
  const tab = { id: 't', name: '张三', shushu: 'char8', panType: 'sihua', origHour: 12 } as const;
  const momentOf = (shown: PersonInput) =>
    momentText(caseOfTab({ ...tab, person: shown }, undefined, {})!);
  expect(momentOf(person)).toBe('1984-02-04');
  // The user has stepped the board to this hour.
  expect(momentOf({ ...person, hour: 14 })).toBe('1984-02-04 14:00');
  // Stored by a build before 1.0.0.
  const bornDate = '1984-02-04 12:00';
  expect(momentText({ person, bornDate })).toBe('1984-02-04');
});

test('a stored case comes from the archive, else from its snapshot, else as a name', async () => {
  const archive = new Map([['u1', row]]);
  fakePage({ 'db.getPerson': async (uid: string) => archive.get(uid) } as never);
  const desc = descOfCase(caseOfPerson(row, 'ziwei', rules));
  archive.set('u1', { ...row, name: '张三丰' });
  expect(await caseOfDesc(desc, rules)).toMatchObject({ name: '张三丰', chart: {} });
  archive.clear();
  expect(await caseOfDesc(desc, rules)).toMatchObject({ name: '张三', chart: {} });
  expect(await caseOfDesc({ ...desc, snap: undefined }, rules)).toMatchObject({
    name: '张三',
    chart: null,
  });
  const board: CaseCtx = { name: '盘', gender: 'male', bornDate: '', qimenText: '局：阳遁一局' };
  expect(buildChatMeta([descOfCase(board)], true)).toMatch(
    /^\{"cases":\[\{"uid":"","name":"盘",.*"docText":"局：阳遁一局","at":".+Z"\}\}\],"ref":true\}$/,
  );
  expect(await caseOfDesc(descOfCase(board), rules)).toMatchObject({ qimenText: '局：阳遁一局' });
});

test('a stepped hour stays in its conversation until it is saved as the birth', async () => {
  const archive = new Map([['u1', row]]);
  fakePage({ 'db.getPerson': async (uid: string) => archive.get(uid) } as never);
  const noon = { ...row, bornDate: '1984-02-04 12:30' };
  const desc = descOfCase({ ...caseOfPerson(noon, 'ziwei', rules), isStepped: true });
  const stored = await caseOfDesc(desc, rules);
  expect(stored).toMatchObject({ isStepped: true, bornDate: noon.bornDate, person: { hour: 12 } });
  expect(await caseOfDesc({ ...desc, stepped: undefined }, rules)).toMatchObject({
    person: { hour: 23 },
  });
  // The stepped hour together with the stored birth of the same person.
  const cases = createBoundCases(() => rules);
  cases.change({ cases: [stored, caseOfPerson(row, 'ziwei', rules)] });
  const hours = () => cases.get().cases.map(({ person }) => person?.hour);
  await cases.renew({ uids: ['u1'] });
  expect(hours()).toEqual([12, 23]);
  archive.set('u1', { ...noon, name: '张三丰' });
  expect(await caseOfDesc(desc, rules)).toMatchObject({ name: '张三丰', person: { hour: 12 } });
  await cases.renew({ uids: ['u1'] });
  expect(hours()).toEqual([12]);
});

test('a change of the board is stored in the chat only with the next question', async () => {
  const written: unknown[] = [];
  fakePage({ 'chatHistory.setCase': async (...call: unknown[]) => void written.push(call) });
  const cases = createBoundCases(() => rules, 1);
  cases.restoreCasesMeta(1, await cases.readCasesMeta(null));
  cases.follow(caseOfPerson(row, 'ziwei', rules));
  expect(cases.get().cases).toMatchObject([{ name: '张三' }]);
  await cases.renew({ uids: ['u1'] });
  expect(written).toEqual([]);
  expect(cases.spoken()).toEqual([]);
  expect(cases.meta()).toContain('张三');
  expect(cases.spoken()).toMatchObject([{ name: '张三' }]);
});

test('a panel that shows one case keeps the other cases of its chat', async () => {
  const written: [number, string | null][] = [];
  fakePage({ 'chatHistory.setCase': async (...call: [number, string]) => void written.push(call) });
  const namesOf = (text: string | null) => parseChatMeta(text).cases.map(({ name }) => name);
  const boardOf = (name: string): CaseCtx => ({
    name,
    gender: 'male',
    bornDate: '',
    qimenText: name,
  });
  const metaOf = (names: string) => buildChatMeta([...names].map(boardOf).map(descOfCase), true);
  const cases = createBoundCases(() => rules, 1);

  cases.restoreCasesMeta(1, await cases.readCasesMeta(metaOf('甲乙丙')));
  expect(cases.get().cases).toMatchObject([{ name: '甲' }]);
  expect(written).toEqual([]);
  cases.change({ cases: [boardOf('丁')] });
  cases.change({ cases: [] });
  expect(written.map(([id, text]) => [id, ...namesOf(text)])).toEqual([
    [1, '丁', '乙', '丙'],
    [1, '乙', '丙'],
  ]);

  cases.restoreCasesMeta(2, await cases.readCasesMeta(metaOf('戊')));
  cases.change({ isReferenced: false });
  expect(written.slice(2).map(([id, text]) => [id, ...namesOf(text)])).toEqual([[2, '戊']]);
});

test('a corrected client whom the panel does not show changes nothing in the stored chat', async () => {
  const other = { ...row, uid: 'u2', name: '李四' };
  const archive = new Map([row, other].map((each) => [each.uid, each]));
  const setCase = vi.fn(async () => {});
  fakePage({
    'chatHistory.setCase': setCase,
    'db.getPerson': async (uid: string) => archive.get(uid),
  } as never);
  const descs = [row, other].map((each) => descOfCase(caseOfPerson(each, 'ziwei', rules)));
  const cases = createBoundCases(() => rules, 1);
  cases.restoreCasesMeta(1, await cases.readCasesMeta(buildChatMeta(descs, true)));
  archive.set('u2', { ...other, bornDate: '1984-02-04 12:30' });
  await cases.renew({ uids: ['u2'] });
  expect(cases.unseen()).toMatchObject([{ name: '李四', person: { hour: 12 } }]);
  // Another window may have added a case to the chat since.
  expect(setCase).not.toHaveBeenCalled();
});

test('the person of a chat is updated from the archive, but stays when deleted there', async () => {
  const archive = new Map([['u1', { ...row, bornDate: '1984-02-05 08:00' }]]);
  fakePage({ 'db.getPerson': async (uid: string) => archive.get(uid) } as never);
  const cases = createBoundCases(() => rules);
  const board: CaseCtx = { name: '盘', gender: 'male', bornDate: '', qimenText: '局' };
  cases.change({ cases: [caseOfPerson(row, 'bazi', rules), board] });
  const pillars = () => cases.get().cases.map(({ baziText }) => baziText);
  await cases.renew({ uids: ['u2'] });
  expect(pillars()).toEqual(['甲子 丙寅 戊辰 壬子', undefined]);
  await cases.renew({ uids: ['u1'] });
  expect(pillars()).toEqual(['甲子 丙寅 己巳 戊辰', undefined]);
  archive.clear();
  await cases.renew({ uids: ['u1'] });
  expect(pillars()).toEqual(['甲子 丙寅 己巳 戊辰', undefined]);
});

test('a question is sent with 大限 and 流年 of the day on which it is asked', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31), toFake: ['Date'] });
  const cases = createBoundCases(() => rules);
  cases.change({ cases: [caseOfPerson(row, 'bazi', rules), caseOfPerson(row, 'ziwei', rules)] });
  vi.setSystemTime(new Date(2027, 1, 10));
  const [bazi, ziwei] = cases.ofToday();
  vi.useRealTimers();
  expect(bazi?.baziFacts).toMatchObject({
    today: '2027-02-10',
    bazi: { currentLiunian: expect.stringContaining('2027年') },
  });
  expect(ziwei).toBe(cases.get().cases[1]);
});

test('several charts are sent only if the first is a Zi Wei chart', () => {
  const person = caseOfPerson(row, 'ziwei', rules);
  const bazi = caseOfPerson(row, 'bazi', rules);
  const bare = { ...person, chart: null };
  expect(studySentCases([person, bazi, bare, person])).toEqual([person, person]);
  expect(studySentCases([bazi, person])).toEqual([bazi]);
  expect(studySentCases([bare, person])).toEqual([]);
});

test.each([
  [{}, '未命名'],
  [{ uid: 'u1', name: '张三', bornDate: '1984-02-04 23:30' }, '张三'],
  [
    { uid: 'u1', name: '张三', bornDate: '1984-02-04 12:30', stepped: true },
    '张三 1984-02-04 12:30',
  ],
  [{ name: '张三', bornDate: '1984-02-04 12:30' }, '张三 1984-02-04 12:30'],
])('the name of the stored case %j', (desc, name) => {
  const [stored] = parseChatMeta(JSON.stringify([desc])).cases;
  expect(citedName(citedOfDesc(stored!))).toBe(name);
});

const shown = caseOfPerson(row, 'ziwei', rules);
const cast: CaseCtx = { name: '盘', gender: 'male', bornDate: '', qimenText: '局' };
test.each<[string, CaseCtx, CaseCtx, boolean]>([
  ['one chart in two styles', shown, { ...shown, chart: { ...shown.chart!, panType: 1 } }, true],
  ['a chart before and after it was saved', { ...shown, uid: undefined }, shown, true],
  ['two persons', shown, { ...shown, uid: 'u2' }, false],
  ['another hour', shown, { ...shown, person: { ...shown.person!, hour: 21 } }, false],
  ['a person in two systems', shown, caseOfPerson(row, 'bazi', rules), false],
  ['one cast under two names', cast, { ...cast, name: '案例' }, true],
  ['two casts', cast, { ...cast, qimenText: '另一局' }, false],
  ['two that are only names', { ...cast, qimenText: '' }, { ...cast, qimenText: '' }, false],
])('%s', (_what, one, other, isSame) => expect(isSameCase(one, other)).toBe(isSame));

test('different boards have different keys', () => {
  const board: CaseCtx = { name: '盘', gender: 'male', bornDate: '', qimenText: 'abc' };
  expect(shortHash('abc')).toBe('3772q3');
  expect(plateKeyOf(board)).not.toBe(plateKeyOf({ ...board, qimenText: 'abd' }));
  expect(plateKeyOf({ ...board, qimenText: '', system: 'ziwei' })).not.toBe(
    plateKeyOf({ ...board, qimenText: '', system: 'bazi' }),
  );
});

const first = { plateId: '7', lastPlateId: undefined, currentKey: 'a', lastKey: '' };
const same = { ...first, lastPlateId: '7', lastKey: 'a', currentKey: 'b' };
test.each([
  ['the first board', first, {}, [true, true, 'a']],
  ['the first one, with a chart of its own', first, { intentBound: true }, [false, false, 'a']],
  ['the same tab with another board', same, {}, [false, true, 'b']],
  ['the same, after the user let go of it', same, { userUnbound: true }, [false, false, 'b']],
  ['a tab that shows nothing', { ...same, currentKey: '' }, {}, [false, false, 'a']],
  ['another tab', { ...same, plateId: '8' }, { userUnbound: true }, [true, true, 'b']],
])('%s', (_what, plate, more, [newSession, rebind, nextKey]) => {
  const input = { intentBound: false, userUnbound: false, ...plate, ...more };
  expect(decidePanelReset(input)).toMatchObject({ newSession, rebind, nextKey });
});
