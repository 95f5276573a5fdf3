/*
 * Checks the app state without rendering components. `fakePage` stands in for the browser page and
 * the `desk` bridge: it takes answers by call name and shows what was sent and stored. Most tests
 * call it first, then prepare a stored session or settings, create an app and look at its store.
 * Bridge calls answer asynchronously, so tests that call `start` wait for `settingsReady` or
 * `userReady` before they check what was loaded.
 */
import type { ArchiveChange } from '@vondrel/bridge';
import { afterEach, expect, test, vi } from 'vitest';
import { createApp } from './createApp';
import { defaultShushu } from './chosenShushu';
import { fakePage } from '../lib/fakePage';
import { keepText, keptText } from '../lib/kept';
import type { Settings } from '../settings/types';
import { readAhead } from './readAhead';
import { adoptTabs, SESSION_KEY } from './session';

const person = { name: '', gender: 'male', year: 1984, month: 2, day: 4, hour: 1, minute: 0 };
/**
 * Has no `uid`, so it counts as an unsaved board. `char8` and `sanhe` differ from the fallbacks
 * `ziwei` and `sihua`, so a test can tell a restored value from a default.
 */
const chartTab = { id: 't1', name: '张三', shushu: 'char8', panType: 'sanhe', person, origHour: 1 };

afterEach(() => {
  // The override is global and would otherwise give its tabs to the apps of later tests.
  globalThis.__VDL_SESSION_OVERRIDE__ = undefined;
});

/** The state of a main window that starts with this stored session. */
function restored(record: unknown) {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  fakePage();
  // A string is stored as it is, so that a test can also store text that is not valid JSON.
  keepText(SESSION_KEY, typeof record === 'string' ? record : JSON.stringify(record));
  return createApp(true).store.get();
}

test('the main window opens with the page and the tabs it had', () => {
  const session = { page: 'chart', tabs: [chartTab], activeTabId: 't1' };
  expect(restored(session)).toMatchObject({ ...session, shushu: 'char8', panType: 'sanhe' });
});

// Each row gives the stored record, then the page and the number of tabs expected after loading.
// In the row with the broken tab, `t0` is dropped and `activeTabId` points to nothing, so
// `activeTab` falls back to the first tab left, `t1`.
test.each([
  ['no JSON at all', '{', 'home', 0],
  ['no list of tabs', { page: 'chart', qimenTabs: [{}] }, 'home', 0],
  [
    'a broken tab',
    { page: 'chart', tabs: [{ id: 't0' }, chartTab], activeTabId: 't0' },
    'chart',
    1,
  ],
  ['qimen without a valid tab', { page: 'qimen', tabs: [], qimenTabs: [{ id: 'q' }] }, 'home', 0],
  ['six lines without a tab', { page: 'liuyao', tabs: [] }, 'liuyao', 0],
  ['a book, which is closed', { page: 'bookread', tabs: [chartTab] }, 'home', 1],
  ['a page that no longer exists', { page: 'calendar', tabs: [] }, 'home', 0],
])('a session with %s', (_what, record, page, tabs) => {
  const state = restored(record);
  expect([state.page, state.tabs.length]).toEqual([page, tabs]);
  // The count serves as a flag here: where a tab is expected at all, it is `t1`.
  expect(state.activeTab?.id).toBe(tabs ? 't1' : undefined);
});

test('a tab that was torn off twice before a crash comes back once, in its last state', async () => {
  fakePage();
  const torn = (tab: object) => ({ tabs: [tab], qimenTabs: [], liuyaoTabs: [] });
  // Both records hold a tab with the id `t1`, and the later one must win. `toMatchObject` also
  // compares the length of arrays, so a second copy of the tab would fail the test.
  await adoptTabs([torn(chartTab), torn({ ...chartTab, name: '李四' })]);
  expect(JSON.parse(keptText(SESSION_KEY)!)).toMatchObject({ tabs: [{ name: '李四' }] });
});

test('from a window that the user has closed, only boards come back that are not saved', async () => {
  fakePage();
  // `t1` has no `uid` and must come back; `t2` has one, so it is already in the archive and stays
  // closed.
  const tabs = [chartTab, { ...chartTab, id: 't2', uid: 'u' }];
  await adoptTabs([{ tabs, qimenTabs: [], liuyaoTabs: [], isClosed: true }]);
  expect(JSON.parse(keptText(SESSION_KEY)!)).toMatchObject({ tabs: [{ id: 't1' }] });
});

test('every change of the page is stored in the session', () => {
  fakePage();
  const app = createApp(true);
  const stop = app.start();
  // The session is written as soon as the app starts, before anything has changed.
  expect(JSON.parse(keptText(SESSION_KEY)!)).toMatchObject({ page: 'home', tabs: [] });
  app.actions.setPage('chart');
  expect(JSON.parse(keptText(SESSION_KEY)!)).toMatchObject({ page: 'chart' });
  stop();
});

test('a floating window shows the tab it was given and does not write the session', async () => {
  // The stored style `feixing` differs from the tab's `sanhe`, so the check below fails if loaded
  // settings replace the style of the tab.
  fakePage({
    'db.getAllSettings': () => Promise.resolve({ 'mingpan.type': 'feixing' }),
  });
  // This is not a session record, so any write by the floating window would visibly replace it.
  keepText(SESSION_KEY, 'main window');
  globalThis.__VDL_SESSION_OVERRIDE__ = {
    page: 'chart',
    tabs: [chartTab as never],
    activeTabId: 't1',
  };
  const app = createApp(false);
  app.start();
  await vi.waitFor(() => expect(app.store.get().settingsReady).toBe(true));
  expect(app.store.get()).toMatchObject({ page: 'chart', activeTabId: 't1', panType: 'sanhe' });
  expect(keptText(SESSION_KEY)).toBe('main window');
});

test('stored settings are applied to the page and give the default style of charts', async () => {
  const settings = { 'app.skin': 'ink', 'app.fontScale': '115', 'mingpan.type': 'feixing' };
  const page = fakePage({ 'db.getAllSettings': () => Promise.resolve(settings) });
  const app = createApp(true);
  // Set before the stored settings are read, and missing from them: the load must keep it instead
  // of replacing all settings.
  app.actions.setSettingValue('app.softMode', '1');
  app.start();
  await vi.waitFor(() => expect(app.store.get().settingsReady).toBe(true));
  expect(app.store.get()).toMatchObject({ skin: 'ink', panType: 'feixing', softMode: true });
  expect(page.dataset).toEqual({ skin: 'ink', tone: 'light', soft: '1' });
  // The scale is stored in percent, so 115 becomes the factor 1.15.
  expect(page.variables.get('--fs-ui')).toBe('1.15');
  expect(page.stored.get('vdl.fontScale')).toBe('115');
});

test('settings that were read ahead are used by the first app state only', async () => {
  const settings = { 'app.sidebarCollapsed': '0', 'mingpan.type': 'feixing' };
  fakePage({ 'db.getAllSettings': () => Promise.resolve(settings) });
  await readAhead();
  const first = { settings, settingsReady: true, sidebarCollapsed: false, panType: 'feixing' };
  expect(createApp(true).store.get()).toMatchObject(first);
  // The first `createApp` has taken the values, so the second starts unready and has to read them
  // itself.
  expect(createApp(true).store.get().settingsReady).toBe(false);
});

test.each(['before', 'after'])(
  'a change %s the answer discards the settings that were read ahead',
  async (when) => {
    const listeners: ((change: unknown) => void)[] = [];
    // With `own: true` the change would be ignored, because `readAhead` only gives up its result
    // for changes from other windows.
    const change = () => listeners.forEach((hear) => hear({ subjects: ['settings'], own: false }));
    fakePage({
      'db.onChanged': (hear: (change: unknown) => void) => listeners.push(hear),
      'db.getAllSettings': () => Promise.resolve({ 'app.skin': 'dark' }),
    });
    const reading = readAhead();
    // `readAhead` registers its listener before its first `await`, so this change already reaches
    // it while the answer is pending. In the other case the finished result is thrown away.
    if (when === 'before') change();
    await reading;
    if (when === 'after') change();
    expect(createApp(true).store.get().settingsReady).toBe(false);
  },
);

test('a failed load leaves the defaults, and is reported', async () => {
  const page = fakePage({ 'db.getAllSettings': () => Promise.reject(new Error('locked')) });
  const app = createApp(true);
  app.start();
  // `settingsReady` means that the attempt is over, not that it succeeded; otherwise the window
  // would wait forever.
  await vi.waitFor(() => expect(app.store.get().settingsReady).toBe(true));
  expect(app.store.get()).toMatchObject({ skin: 'default', panType: 'sihua' });
  expect(String(page.sent)).toContain('[设置读取失败（界面按默认值渲染）] locked');
});

test('a setting is shown, told to other windows and stored', async () => {
  const page = fakePage({ 'db.setSetting': () => Promise.reject(new Error('disk full')) });
  const { actions, store } = createApp(true);
  // An unknown skin shows as `default` in the state and in the stored copy, while the other
  // windows and the database get the value as it was given.
  actions.setSkin('nobody');
  actions.setComplex(true);
  expect(store.get()).toMatchObject({ skin: 'default', complex: true });
  expect(page.stored.get('vdl.skin')).toBe('default');
  // The app is not started, so the list holds just the calls of the two setters, each telling the
  // other windows before it stores.
  expect(page.sent).toEqual([
    ['window.broadcastSetting', { key: 'app.skin', value: 'nobody' }],
    ['db.setSetting', 'app.skin', 'nobody'],
    ['window.broadcastSetting', { key: 'app.complex', value: '1' }],
    ['db.setSetting', 'app.complex', '1'],
  ]);
  // The rejected write arrives later and is only reported; the state was changed without waiting
  // for it.
  await vi.waitFor(() => expect(String(page.sent)).toContain('disk full'));
});

test('a change in this window keeps the settings that another window changed', async () => {
  // Replaced by the app's own listener once it subscribes, so the test can speak for another
  // window.
  let tell: (change: unknown) => void = () => {};
  fakePage({
    'window.onSettingChanged': (listener: typeof tell) => {
      tell = listener;
      return () => {};
    },
  });
  const app = createApp(true);
  app.start();
  await vi.waitFor(() => expect(app.store.get().settingsReady).toBe(true));
  tell({ key: 'app.skin', value: 'ink' });
  tell({ key: 'app.complex', value: '1' });
  // The derived fields are computed anew from `settings`. If the two changes above had reached
  // only `skin` and `complex`, this one could set them back to their defaults.
  app.actions.setSoftMode(true);
  expect(app.store.get()).toMatchObject({ skin: 'ink', complex: true, softMode: true });
});

test('settings stored by another window are taken over, except those that each window has for itself', async () => {
  let tell: (change: Partial<ArchiveChange>) => void = () => {};
  let stored: Settings = { 'qimen.dock': 'notes' };
  fakePage({
    'db.getAllSettings': () => Promise.resolve(stored),
    'db.onChanged': (listener: typeof tell) => {
      tell = listener;
      return () => {};
    },
  });
  const { start, store, actions } = createApp(true);
  start();
  await vi.waitFor(() => expect(store.get().settingsReady).toBe(true));
  // The dock settings belong to each window: `qimen.dock` must stay `notes`, and the new
  // `liuyao.dock` must not appear.
  stored = { 'ai.noteRef.consent': '1', 'qimen.dock': 'study', 'liuyao.dock': 'notes' };
  // The empty `uids` matters: without a list, `followArchive` would take the path for a fully
  // changed archive.
  tell({ subjects: ['settings'], uids: [], own: false });
  // Made while the stored settings are still being read again, so it must survive their arrival.
  actions.setSettingValue('ai.channel', 'byok');
  await vi.waitFor(() =>
    expect(store.get().settings).toEqual({
      'ai.noteRef.consent': '1',
      'ai.channel': 'byok',
      'qimen.dock': 'notes',
    }),
  );
});

test('a login opens the page that waited for it', () => {
  fakePage();
  const { actions, store } = createApp(true);
  // Nobody is signed in, so there is no user to update and a nickname alone must not create one.
  actions.updateUserInfo({ nickname: 'x' });
  expect(store.get().user).toBeNull();
  actions.setPendingCommunityPage('message');
  actions.setShowLogin(true);
  actions.loginUser({ uid: 'u', phone: '', nickname: '甲', avatarUrl: '', token: '' });
  expect(store.get()).toMatchObject({
    page: 'message',
    pendingCommunityPage: null,
    showLogin: false,
  });
});

test('a login requested before the stored one is read is answered by the stored one', async () => {
  const user = { uid: 'u', phone: '', nickname: '甲', avatarUrl: '', token: '' };
  fakePage({ 'auth.readLocal': () => Promise.resolve(user) });
  const { start, actions, store } = createApp(true);
  start();
  // `start` has begun to read the stored login, but its answer cannot arrive before these two
  // synchronous calls are done.
  actions.setPendingCommunityPage('message');
  actions.setShowLogin(true);
  await vi.waitFor(() => expect(store.get().userReady).toBe(true));
  expect(store.get()).toMatchObject({ user, page: 'message', showLogin: false });
});

// Without settings both systems are chosen and `ziwei` comes first. The second row chooses only
// `eightChar`, and the third filters `ziwei` out. In the last row nothing is left, so the fallback
// `ziwei` applies.
test.each([
  [{}, 'ziwei'],
  [{ 'mingpan.charList': 'eightChar' }, 'char8'],
  [{ 'nav.paipanList': 'char8' }, 'char8'],
  [{ 'nav.paipanList': 'liuyao' }, 'ziwei'],
])('with %j a person opens as %s', (settings, shushu) => {
  expect(defaultShushu(settings)).toBe(shushu);
});
