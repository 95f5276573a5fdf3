/*
 * Runs the actions for 奇门 and 六爻 tabs on a whole app and compares the store afterwards. Each test
 * starts with a new app, and `qimen` and `liuyao` read the store at every call, so they show the
 * result of the action before. Refused input has to leave a warning, so `console.warn` is silenced
 * and its calls are checked. Tests that need an archive install a second fake page that answers
 * `qimen.getCase`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { LiuYaoChart } from '@vondrel/liuyao';
import { type App, createApp } from '../createApp';
import { followCases } from '../followCases';
import { fakePage } from '../../lib/fakePage';
import { keepText } from '../../lib/kept';
import type { LiuYaoTab, QimenTab } from '../types';
import { SESSION_KEY } from '../session';
import { liuyaoTabTooltip, sanitizeLiuYaoTabs } from './liuyaoTabs';
import { shownCaseUid } from './qimenTabs';

/**
 * Holds just the parts of a chart that these tests need, hence the cast. `yaoList` may be empty
 * but must be there: the last test drops a tab without it.
 */
const chart = { benGua: { name: '水雷屯' }, yaoList: [] } as unknown as LiuYaoChart;
const askTime = '2024-03-01 10:00';
/**
 * Checks the form only, because the current time differs with each run.
 */
const MOMENT = /^\d{4}-\d\d-\d\d \d\d:\d\d$/;

let app: App;
let warn: ReturnType<typeof vi.spyOn>;
beforeEach(() => {
  fakePage();
  warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Spying again on a method that is still spied on returns the same spy with its earlier calls,
  // which would spoil the counts below.
  warn.mockClear();
  app = createApp(true);
});

const qimen = () => app.store.get().qimenTabs;
const liuyao = () => app.store.get().liuyaoTabs;

test('a qimen tab keeps its first moment and is named by its question', () => {
  const { addQimenTab, updateQimenTab } = app.actions;
  // The blanks around the time must be trimmed. The name takes four characters of the question, so
  // 今天能否成交 becomes 今天能否….
  const id = addQimenTab({ askTime: ` ${askTime} `, question: '今天能否成交' });
  expect(qimen()[0]).toMatchObject({ askTime, baseAskTime: askTime, plateKind: 'zhuanpan' });
  expect(qimen()[0]?.name).toMatch(/^奇门 · 今天能否… · /);
  updateQimenTab(id, { askTime: '2024-03-01 12:00', question: '' });
  // There is no 30 February, so this change is refused. It comes after a valid one to show that
  // the tab stays at 12:00 and doesn't fall back to its first moment.
  updateQimenTab(id, { askTime: '2024-02-30 12:00' });
  expect(qimen()[0]).toMatchObject({ askTime: '2024-03-01 12:00', baseAskTime: askTime });
  expect(qimen()[0]?.name).toMatch(/ · 03-01 12:00$/);
  expect(warn).toHaveBeenCalledWith(
    '[qimen] updateQimenTab 忽略非法起局时刻 %o',
    '2024-02-30 12:00',
  );
});

test('a moment that does not exist becomes the current one', () => {
  app.actions.addQimenTab({ askTime: '2024-02-30 10:00' });
  app.actions.addLiuYaoTab({ askTime: 'soon', chart });
  expect(qimen()[0]?.askTime).toMatch(MOMENT);
  expect(liuyao()[0]?.askTime).toMatch(MOMENT);
  expect(warn).toHaveBeenCalledTimes(2);
});

test('a qimen tab from another window is merged into the open one', () => {
  const { addQimenTab, insertQimenTab, setActiveQimenTabId } = app.actions;
  // Three tabs of the same case stay separate, since tabs are matched by `id` and not by
  // `savedUid`.
  const ids = [1, 2, 3].map(() => addQimenTab({ askTime, savedUid: 'case' }));
  const { id, name, config } = qimen()[0]!;
  // Lacks `baseAskTime` and `savedUid`, which must come from the open tab, and has a `person`,
  // which must be removed.
  const back = { id, name, config, askTime: '2024-03-02 08:00', person: 'junk' };
  // The open tab is taken out first, so two are left and position 99 is limited to 2, the end.
  // Below, -3 becomes 0 in the same way.
  insertQimenTab(back as unknown as QimenTab, 99);
  expect(qimen().map((tab) => tab.id)).toEqual([ids[1], ids[2], ids[0]]);
  expect(qimen()[2]).toMatchObject({ baseAskTime: askTime, savedUid: 'case' });
  expect(qimen()[2]).not.toHaveProperty('person');
  insertQimenTab({ ...back, id: 'q-new' } as unknown as QimenTab, -3);
  expect(qimen()[0]).toMatchObject({ id: 'q-new', baseAskTime: '2024-03-02 08:00' });
  // No tab has this id. The active one must then be `q-new`, the first tab, which is also what
  // `resolveActiveId` falls back to.
  setActiveQimenTabId('nobody');
  expect(app.store.get().activeQimenTabId).toBe('q-new');
});

test('a board belongs to its case only at the hour of that case', () => {
  const { addQimenTab, updateQimenTab } = app.actions;
  const shown = () => qimen().map(shownCaseUid);
  const id = addQimenTab({ askTime });
  updateQimenTab(id, { askTime: '2024-03-01 14:00' });
  // The case is linked after the step to 14:00, so its hour is 14:00 and not the 10:00 with which
  // the tab was opened. Stepping away hides the case but doesn't forget it.
  updateQimenTab(id, { savedUid: 'case' });
  expect(shown()).toEqual(['case']);
  updateQimenTab(id, { askTime });
  expect(shown()).toEqual([undefined]);
  updateQimenTab(id, { askTime: '2024-03-01 14:00' });
  expect(shown()).toEqual(['case']);
});

test('a tab of a build before 1.0.0 gets the hour of its case from the archive', async () => {
  const left = {
    id: 'q-1',
    name: '城南铺面',
    askTime,
    baseAskTime: askTime,
    savedUid: 'case',
    config: {},
  };
  fakePage({
    'qimen.getCase': () => Promise.resolve({ askTime: '2024-03-01 14:00:00', title: '城南铺面' }),
  });
  // The session is read by `createApp`, so it must be stored before, and the app made in
  // `beforeEach` is replaced.
  keepText(SESSION_KEY, JSON.stringify({ tabs: [], qimenTabs: [left] }));
  app = createApp(true);
  // Until the archive has answered, the tab counts as the board of its case.
  expect(qimen().map(shownCaseUid)).toEqual(['case']);
  app.start();
  // The archive answers later, hence the wait. Its case is of 14:00 and the board of 10:00, so
  // they part, and the tab is named by its own time instead of the case's title.
  await vi.waitFor(() => expect(qimen().map(shownCaseUid)).toEqual([undefined]));
  expect(qimen()[0]?.name).toMatch(/ · 03-01 10:00$/);
  app.actions.updateQimenTab('q-1', { askTime: '2024-03-01 14:00' });
  expect(qimen().map(shownCaseUid)).toEqual(['case']);
});

test('a board finds its case again in each archive that knows it', async () => {
  let archive = ['here'];
  // Reads `archive` at each call, so assigning to that variable is enough to switch to another
  // archive.
  fakePage({
    'qimen.getCase': (uid: string) => Promise.resolve(archive.includes(uid) ? { askTime } : null),
  });
  const savedUid = () => qimen()[0]?.savedUid;
  const id = app.actions.addQimenTab({ askTime, savedUid: 'here' });
  archive = [];
  await followCases(app.store, undefined);
  expect(savedUid()).toBeUndefined();
  app.actions.updateQimenTab(id, { savedUid: 'there' });
  // The tab comes with `there` and has lost `here`. Each round loses the current uid and finds the
  // other again, so both must be remembered through repeated switches.
  for (const uid of ['here', 'there', 'here']) {
    archive = [uid];
    await followCases(app.store, undefined);
    expect(savedUid()).toBe(uid);
  }
});

test('a six-line tab is named by its question and hexagram', () => {
  const { addLiuYaoTab, updateLiuYaoTab } = app.actions;
  const id = addLiuYaoTab({ askTime, chart, question: '何时能够回家' });
  expect(liuyao()[0]?.name).toBe('六爻 · 何时能够… · 水雷屯');
  const nameless = { benGua: { name: ' ' }, yaoList: [] } as unknown as LiuYaoChart;
  // Without a question the time moves into the name, and a hexagram name of blanks counts as
  // unknown.
  updateLiuYaoTab(id, { question: '', chart: nameless });
  expect(liuyao()[0]?.name).toBe('六爻 · 未知卦 · 03-01 10:00');
  // A change of the time without a question or chart leaves the name alone, so it still says
  // 03-01.
  updateLiuYaoTab(id, { askTime: '2024-03-05 10:00', feedback: '准' });
  expect(liuyao()[0]).toMatchObject({ name: '六爻 · 未知卦 · 03-01 10:00', feedback: '准' });
});

test('the tooltip of a six-line tab shows the time and both hexagrams', () => {
  const tab = { question: '', askTime, chart } as LiuYaoTab;
  expect(liuyaoTabTooltip(tab)).toBe(
    '所问之事：（未填所问之事）\u3000起卦：2024-03-01 10:00\u3000本卦：水雷屯（静卦）',
  );
  const bianGua = { name: '水地比' } as LiuYaoChart['bianGua'];
  // The pattern ends at the second hexagram, so 静卦 must not follow once there is a `bianGua`.
  expect(liuyaoTabTooltip({ ...tab, chart: { ...chart, bianGua } })).toMatch(/水雷屯 → 水地比$/);
});

test('invalid stored six-line tabs are dropped, the others kept', () => {
  // A wrong or missing text doesn't cost the tab: the number 3 and the absent `category` both
  // become empty.
  const good = { id: 'ly-1', name: '六爻', askTime, chart, question: 3 };
  const broken = { ...good, id: 'ly-2', chart: { benGua: { name: '屯' } } };
  expect(sanitizeLiuYaoTabs([broken, null, good])).toEqual([
    { ...good, question: '', category: '' },
  ]);
  // One warning each for `broken` and `null`.
  expect(warn).toHaveBeenCalledTimes(2);
  expect(sanitizeLiuYaoTabs('x')).toEqual([]);
});
