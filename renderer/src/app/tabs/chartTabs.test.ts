/*
 * Drives the chart tab actions through a real app and checks the resulting store: which tab is
 * reused, which one is active, how stepped hours and days are kept or reset, and how a temporary
 * person is saved. Before each test a new page and app are made, so no tabs carry over. Only the
 * archive call `addPerson` is replaced, which lets a test inspect the record, make the save fail
 * or act while it is running.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { PersonInput } from '../../birth/types';
import { type App, createApp } from '../createApp';
import { draftOf, keepDraft } from '../../lib/drafts';
import { fakePage } from '../../lib/fakePage';
import { type ChartRequest, shownPersonUid } from './chartTabs';

const born: PersonInput = {
  name: '张三',
  gender: 'male',
  year: 1984,
  month: 2,
  day: 4,
  hour: 23,
  minute: 30,
  dateType: 'solar',
};
const saved: ChartRequest = {
  name: '张三',
  uid: 'p1',
  shushu: 'ziwei',
  person: born,
  origHour: 23,
};
/**
 * Without a uid, `addTab` doesn't look for an open tab, so this request can be opened repeatedly.
 */
const temporary: ChartRequest = { ...saved, uid: undefined };

let app: App;
let addPerson: ReturnType<typeof vi.fn<() => Promise<{ uid: string }>>>;
beforeEach(() => {
  addPerson = vi.fn(() => Promise.resolve({ uid: 'new' }));
  fakePage({ 'db.addPerson': addPerson });
  app = createApp(true);
});

const names = () => app.store.get().tabs.map(({ name }) => name);
const active = () => app.store.get().activeTab;
/**
 * Returns the ids in the order of the names; the last tab, `e`, is active afterwards.
 */
const openFive = () =>
  ['a', 'b', 'c', 'd', 'e'].map((name) => app.actions.addTab({ ...temporary, name }));

test('a saved person has one tab in each system, which follows an edit', () => {
  const { addTab, adjustActiveDay } = app.actions;
  const first = addTab({ ...saved, panType: 'sanhe' });
  adjustActiveDay(1);
  // The request has no `origYmd`, so the reused tab loses the one that the day step had set.
  // Otherwise 重置 would lead to the old birthday. The plate style isn't taken from the request and
  // stays `sanhe`.
  expect(addTab({ ...saved, person: { ...born, hour: 9 }, origHour: 9 })).toBe(first);
  expect(active()).toMatchObject({ panType: 'sanhe', origHour: 9, person: { day: 4, hour: 9 } });
  expect(active()?.origYmd).toBeUndefined();

  addTab({ ...saved, person: { ...born, gender: 'female' } });
  expect(active()?.person.gender).toBe('female');
  expect(addTab({ ...saved, shushu: 'char8' })).not.toBe(first);
  expect(app.store.get().shushu).toBe('char8');
});

test('temporary charts never share a tab', () => {
  const ids = [app.actions.addTab(temporary), app.actions.addTab(temporary)];
  expect(new Set(ids).size).toBe(2);
  expect(ids[0]).toMatch(/^t\d+_\d+$/);
});

// The right neighbour takes over, or the left one if the last tab is closed. Closing an inactive
// tab or an unknown id leaves the active one alone.
test('closing the active tab activates its neighbour', () => {
  const ids = openFive();
  const { closeTab, setActiveTabId } = app.actions;
  setActiveTabId(ids[2]!);
  closeTab(ids[2]!);
  expect(active()?.name).toBe('d');
  setActiveTabId(ids[4]!);
  closeTab(ids[4]!);
  expect(active()?.name).toBe('d');
  closeTab(ids[0]!);
  closeTab('nobody');
  expect(names()).toEqual(['b', 'd']);
  expect(active()?.name).toBe('d');
});

// Columns: mode, index of the anchor, names left, active name. `e` is active before the call, so
// it stays active when it survives; otherwise the anchor takes over if it is left.
test.each([
  ['right', 0, ['a'], 'a'],
  ['left', 3, ['d', 'e'], 'e'],
  ['right', 3, ['a', 'b', 'c', 'd'], 'd'],
  ['all', 2, [], undefined],
] as const)('closing to the %s of tab %i leaves %j', (mode, anchor, left, now) => {
  const ids = openFive();
  app.actions.closeTabs('nobody', mode);
  expect(names()).toHaveLength(5);
  app.actions.closeTabs(ids[anchor]!, mode);
  expect(names()).toEqual(left);
  expect(active()?.name).toBe(now);
});

test('a tab is moved within the strip only', () => {
  openFive();
  // With five tabs the last index is 4, so 5 is out of range and the call changes nothing.
  app.actions.moveTab(0, 5);
  app.actions.moveTab(2, 2);
  app.actions.moveTab(0, 4);
  expect(names()).toEqual(['b', 'c', 'd', 'e', 'a']);
});

test('a tab from a floating window is inserted where it was dropped', () => {
  const ids = openFive();
  // This id already belongs to tab `b`, so the inserted tab must get a new one, or two tabs would
  // answer to the same id.
  const tab = { ...saved, id: ids[1]!, panType: 'feixing' as const, name: '张三' };
  const id = app.actions.insertTab(tab, 1);
  expect(id).not.toBe(ids[1]);
  expect(names()).toEqual(['a', '张三', 'b', 'c', 'd', 'e']);
  expect(app.store.get().panType).toBe('feixing');

  const origYmd = { year: 1984, month: 2, day: 3 };
  keepDraft(`question:${id}`, '何时升迁');
  keepDraft('question:other', '几时成婚');
  keepDraft(`nosaved:${id}`, { text: '左辅', scopeKey: id });
  keepDraft('nosaved:other', { text: '右弼', scopeKey: 'other' });
  // Same uid and system as the tab inserted above, so both are merged under the id that was here
  // first. The open tab is taken out before the insertion, and index 99 ends up as the last place.
  expect(app.actions.insertTab({ ...tab, id: 'other', origYmd }, 99)).toBe(id);
  expect(names()).toEqual(['a', 'b', 'c', 'd', 'e', '张三']);
  expect(active()?.origYmd).toEqual(origYmd);
  // The drafts of both tabs are joined in the remaining one.
  expect(draftOf(`question:${id}`)).toBe('何时升迁\n几时成婚');
  expect(draftOf(`nosaved:${id}`)).toEqual({ text: '左辅\n右弼', scopeKey: id });
});

test('hour steps wrap around within the day, and 重置 restores the birth', () => {
  const { addTab, adjustActiveHour, adjustActiveDay, resetActiveHour } = app.actions;
  addTab({ ...temporary, person: { ...born, year: 2024, month: 12, day: 31 } });
  // (23 + 1) % 24 is 0, and the date doesn't move with it.
  adjustActiveHour(1);
  expect(active()?.person).toMatchObject({ hour: 0, day: 31 });
  adjustActiveDay(1);
  adjustActiveDay(1);
  expect(active()?.person).toMatchObject({ year: 2025, month: 1, day: 2 });
  // Only the first day step stores `origYmd`, so the second one doesn't overwrite December 31 with
  // January 1.
  resetActiveHour();
  expect(active()?.person).toMatchObject({ year: 2024, month: 12, day: 31, hour: 23 });
});

test('a lunar day steps into the leap month and back', () => {
  const { addTab, adjustActiveDay, resetActiveHour } = app.actions;
  // The lunar year 2020 has a leap fourth month after the regular one, whose last day is 30.
  // `shiftDay` returns it as month -4, which becomes month 4 with `isLeap`.
  const lunar = { ...born, dateType: 'lunar' as const, year: 2020, month: 4, day: 30 };
  addTab({ ...temporary, person: lunar });
  adjustActiveDay(1);
  expect(active()?.person).toMatchObject({ year: 2020, month: 4, isLeap: true, day: 1 });
  resetActiveHour();
  // `isLeap: false` must be stored explicitly in `origYmd`; if it were absent, the flag of the
  // stepped person would survive the reset.
  expect(active()?.person).toMatchObject({ month: 4, isLeap: false, day: 30 });
});

test('the other system shows the same person with the original birth', () => {
  const { addTab, adjustActiveDay, switchShushuTab, resetActiveHour } = app.actions;
  // Without a tab, only the system of the chart page changes.
  switchShushuTab('char8');
  expect(app.store.get()).toMatchObject({ shushu: 'char8', tabs: [] });

  const ziwei = addTab(temporary);
  // Same name but born at 5, so this is another person, and the switch below has to open a third
  // tab.
  addTab({ ...temporary, shushu: 'char8', person: { ...born, hour: 5 }, origHour: 5 });
  app.actions.setActiveTabId(ziwei);
  adjustActiveDay(1);
  switchShushuTab('char8');
  expect(names()).toHaveLength(3);
  // The new tab shows the stepped day but was given the original birth, so it can be reset by
  // itself.
  resetActiveHour();
  expect(active()).toMatchObject({ shushu: 'char8', person: born });
  switchShushuTab('ziwei');
  expect(active()?.id).toBe(ziwei);

  // Persons with different uids are different, even if all their data is the same.
  app.actions.closeTabs(ziwei, 'all');
  addTab(saved);
  addTab({ ...saved, uid: 'p2', shushu: 'char8' });
  switchShushuTab('ziwei');
  expect(active()).toMatchObject({ shushu: 'ziwei', uid: 'p2' });
});

test('八字 has no steps of its own and follows those of 紫微', () => {
  const { addTab, adjustActiveHour, switchShushuTab, resetActiveHour } = app.actions;
  addTab(saved);
  adjustActiveHour(1);
  switchShushuTab('char8');
  expect(active()).toMatchObject({ shushu: 'char8', person: { hour: 0 } });
  switchShushuTab('ziwei');
  resetActiveHour();
  switchShushuTab('char8');
  expect(active()).toMatchObject({ shushu: 'char8', person: born });
  expect(names()).toHaveLength(2);

  // The same when the user clicks the 紫微 tab instead of switching from 八字.
  switchShushuTab('ziwei');
  adjustActiveHour(1);
  switchShushuTab('char8');
  // Activating a tab directly skips the copying in `switchShushuTab`, so the reset itself has to
  // reach the 八字 tab.
  app.actions.setActiveTabId(app.store.get().tabs[0]!.id);
  resetActiveHour();
  const hours = () => app.store.get().tabs.map(({ person }) => person.hour);
  expect(hours()).toEqual([23, 23]);

  // And back from 八字.
  adjustActiveHour(1);
  switchShushuTab('char8');
  expect(hours()).toEqual([0, 0]);
  resetActiveHour();
  expect(hours()).toEqual([23, 23]);
});

test('an unknown hour is not saved as 12:00, but a stepped one is', async () => {
  const person = { ...born, hour: 12, minute: 0, isHourUnknown: true } as const;
  const add = (name: string) => app.actions.addTab({ ...temporary, name, person });
  await app.actions.saveTempTab(add('甲'));
  const stepped = add('乙');
  // The step leaves `isHourUnknown` set, so only the changed hour, 13 instead of 12, shows that
  // the user has chosen one.
  app.actions.adjustActiveHour(1);
  await app.actions.saveTempTab(stepped);
  const day = `${born.year}-02-04`;
  // The mock is typed without parameters, so its calls are cast to read the record.
  const saved = addPerson.mock.calls as unknown as [{ bornDate: string }][];
  expect(saved.map(([{ bornDate }]) => bornDate)).toEqual([day, `${day} 13:00`]);
});

test('a temporary person is saved once, with the place, from either chart', async () => {
  const place = { longitude: 87.617, latitude: 43.793, cityName: '乌鲁木齐' };
  const leap = { dateType: 'lunar', year: 2020, month: 4, isLeap: true } as const;
  const request = { ...temporary, person: { ...born, ...leap, ...place } };
  const ziwei = app.actions.addTab(request);
  const char8 = app.actions.addTab({ ...request, shushu: 'char8' });
  // The saves are started together but run in a queue. The first links both charts to `new`; the
  // other two find that uid when their turn comes, so the archive is called once.
  const saves = [ziwei, ziwei, char8].map((id) => app.actions.saveTempTab(id));
  expect(await Promise.all(saves)).toEqual(['new', 'new', 'new']);
  expect(addPerson.mock.calls).toEqual([
    [
      {
        groupId: null,
        name: '张三',
        gender: 1,
        bornDate: '2020-04-04 23:30',
        dateType: 'CN',
        monthType: 'RUN',
        city: '乌鲁木齐',
        longitude: 87.617,
        latitude: 43.793,
      },
    ],
  ]);
  // A failed save resolves to null instead of rejecting, so the queue can go on with later saves.
  addPerson.mockRejectedValueOnce(new Error('full'));
  const reasons: string[] = [];
  const unsaved = app.actions.addTab(temporary);
  expect(await app.actions.saveTempTab(unsaved, (reason) => reasons.push(reason))).toBeNull();
  expect(reasons).toEqual(['full']);
});

test('重置 restores the saved birth, also after further steps', async () => {
  const { addTab, adjustActiveDay, adjustActiveHour, saveTempTab, resetActiveHour } = app.actions;
  const id = addTab(temporary);
  // The 八字 tab was opened before the steps.
  addTab({ ...temporary, shushu: 'char8' });
  app.actions.setActiveTabId(id);
  adjustActiveDay(1);
  adjustActiveHour(-2);
  // Steps the hour while the save is running: the record has 21:30, but the board already shows 20
  // when the uid arrives.
  addPerson.mockImplementationOnce(() => {
    adjustActiveHour(-1);
    return Promise.resolve({ uid: 'new' });
  });
  await saveTempTab(id);
  expect(addPerson.mock.calls).toMatchObject([[{ bornDate: '1984-02-05 21:30' }]]);
  // The board keeps the later step. Since the archive has hour 21 and not 20, `shownPersonUid`
  // gives nothing until the reset.
  expect(active()).toMatchObject({ uid: 'new', person: { day: 5, hour: 20 } });
  expect(shownPersonUid(active()!)).toBeUndefined();
  resetActiveHour();
  expect(active()?.person).toMatchObject({ day: 5, hour: 21 });
  expect(shownPersonUid(active()!)).toBe('new');
  // 八字 changes to the saved birth at once, although it was opened with day 4 and hour 23. It is
  // recognised by that original birth.
  expect(app.store.get().tabs[1]).toMatchObject({ uid: 'new', person: { day: 5, hour: 21 } });
});

test('steps stay when the archive has the same birth under another name', () => {
  const { addTab, adjustActiveHour, refreshTabPerson } = app.actions;
  addTab(saved);
  adjustActiveHour(1);
  refreshTabPerson('p1', { ...born, name: '李四' }, '李四');
  expect(active()).toMatchObject({ name: '李四', origHour: 23, person: { name: '李四', hour: 0 } });
  // The place counts as part of the birth, so a new longitude discards the step and hour 23
  // returns.
  refreshTabPerson('p1', { ...born, longitude: 87.617 });
  expect(active()?.person).toMatchObject({ hour: 23, longitude: 87.617 });
});

test('an edited person is refreshed in every tab', () => {
  const { addTab, adjustActiveDay, refreshTabPerson, setTabUid } = app.actions;
  const id = addTab(saved);
  adjustActiveDay(2);
  addTab({ ...saved, shushu: 'char8' });
  // The stored hour is now 7, so the two day steps are dropped and both systems show day 4 again.
  refreshTabPerson('p1', { ...born, hour: 7 }, '李四');
  expect(names()).toEqual(['李四', '李四']);
  expect(app.store.get().tabs[0]).toMatchObject({ id, origHour: 7, person: { day: 4, hour: 7 } });
  expect(app.store.get().tabs[0]?.origYmd).toBeUndefined();
  // Only `uid` is compared when a tab is reused, not `lostUid`, so an unlinked tab isn't taken for
  // the saved person's.
  setTabUid(id, undefined);
  expect(addTab(saved)).not.toBe(id);
});
