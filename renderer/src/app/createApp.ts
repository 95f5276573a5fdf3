/*
 * Builds the state of one window and the functions that change it. The stored session and the
 * settings that were read ahead form the first state, and `settle` keeps the derived fields in
 * step with tabs and settings. The groups of actions all write to the same store. Nothing is
 * followed or loaded until `start` is called, which also fetches what was not read ahead.
 */
import type { LocalUser } from '@vondrel/bridge';
import { readMirroredUiFont } from '../settings/appearance/uiFont';
import { readSetting } from '../settings/table';
import { followArchive } from './followArchive';
import { takeAhead } from './readAhead';
import { keepSession, loadSession } from './session';
import { followSettings, loadSettings, type SettingActions, settingActions } from './settings';
import type { AppState, AppStore, SessionRecord } from './state';
import { createStore } from './store';
import { type ChartTabActions, chartTabActions } from './tabs/chartTabs';
import { followBoardKeys } from './tabs/boardKey';
import { followFeedback, type LiuYaoTabActions, liuyaoTabActions } from './tabs/liuyaoTabs';
import { type QimenTabActions, qimenTabActions } from './tabs/qimenTabs';
import { resolveActiveId } from './tabs/tabList';

/** Each of these fields gets a plain setter, such as `setStudyIntent`. */
const SET_FIELDS = [
  'page',
  'settingsSection',
  'shushu',
  'panType',
  'fenxiang',
  'showLogin',
  'pendingCommunityPage',
  'myAssetsBack',
  'bookReadFocus',
  'kbEntryFocus',
  'liuyaoFocus',
  'studyIntent',
  'seekHelpIntent',
] as const satisfies (keyof AppState)[];

type Setters = {
  /**
   * `myAssetsBack` gives `setMyAssetsBack`, for example. `setters` builds the same names at run
   * time behind a cast, so the compiler would not notice if the two rules drifted apart.
   */
  [Field in (typeof SET_FIELDS)[number] as `set${Capitalize<Field>}`]: (
    value: AppState[Field],
  ) => void;
} & {
  /** A filter without a branch is stored as null. */
  setLibraryFilter: (filter: AppState['libraryFilter']) => void;
};

interface UserActions {
  loginUser: (user: LocalUser) => void;
  /** Signs out here even if the service cannot be reached. */
  logoutUser: () => Promise<void>;
  updateUserInfo: (part: Partial<LocalUser>) => void;
}

/**
 * Names must differ between the groups: `createApp` spreads them into one object, where a later
 * group would silently replace an earlier function.
 */
export type AppActions = Setters &
  UserActions &
  SettingActions &
  ChartTabActions &
  QimenTabActions &
  LiuYaoTabActions;

export interface App {
  store: AppStore;
  /** Never changes, so components can leave it out of dependencies. */
  actions: AppActions;
  /**
   * Reads the stored settings and the login, and follows their changes. Returns a function to stop.
   */
  start: () => () => void;
}

export function createApp(isMainWindow: boolean): App {
  const ahead = takeAhead();
  // `ahead` comes last so that it replaces the empty settings and the `settingsReady: false` of
  // the initial state.
  const initial = { ...initialState(loadSession(), isMainWindow), ...ahead };
  // A floating window keeps the style of the tab it was given.
  if (ahead.settings && isMainWindow) initial.panType = readSetting(ahead.settings, 'mingpan.type');
  const store: AppStore = createStore(initial, settle);
  const actions: AppActions = {
    ...setters(store),
    ...userActions(store),
    ...settingActions(store),
    ...chartTabActions(store),
    ...qimenTabActions(store),
    ...liuyaoTabActions(store),
  };
  return {
    store,
    actions,
    start() {
      // Following starts before the reads below, so a change that happens during a read is not
      // missed.
      const ends = [
        followSettings(store),
        followArchive(store, actions),
        followFeedback(store),
        followBoardKeys(store),
        followUser(store),
      ];
      // Floating windows must not overwrite the session of the main window.
      if (isMainWindow) ends.push(keepSession(store));
      if (!ahead.settings) void loadSettings(store, !isMainWindow);
      if (!ahead.miaoWangMap) void actions.refreshMiaoWang();
      void loadUser(store, actions);
      // Ends the subscriptions only; a read that is still running will finish and write to the
      // store.
      return () => ends.forEach((end) => end());
    },
  };
}

/**
 * System and style come from the first tab, or are `ziwei` and `sihua` without tabs. `settle` then
 * fills in `activeTab` and takes the system of the active tab.
 */
function initialState(session: SessionRecord, isMainWindow: boolean): AppState {
  return {
    ...session,
    isMainWindow,
    ...derivedFromSettings({}, false),
    activeTab: undefined,
    settings: {},
    settingsReady: false,
    miaoWangMap: {},
    settingsSection: 0,
    libraryFilter: null,
    shushu: session.tabs[0]?.shushu ?? 'ziwei',
    panType: session.tabs[0]?.panType ?? 'sihua',
    fenxiang: '全部',
    user: null,
    userReady: false,
    showLogin: false,
    pendingCommunityPage: null,
    myAssetsBack: 'market',
    bookReadFocus: null,
    kbEntryFocus: null,
    liuyaoFocus: null,
    studyIntent: null,
    seekHelpIntent: null,
  };
}

/**
 * Until the settings are ready, the font comes from its mirrored copy, because the empty settings
 * would only give the default.
 */
function derivedFromSettings(settings: AppState['settings'], ready: boolean) {
  return {
    skin: readSetting(settings, 'app.skin'),
    softMode: readSetting(settings, 'app.softMode'),
    uiFont: ready ? readSetting(settings, 'app.fontFamily') : readMirroredUiFont(),
    complex: readSetting(settings, 'app.complex'),
    sidebarCollapsed: readSetting(settings, 'app.sidebarCollapsed'),
    rightDock: readSetting(settings, 'mingpan.rightDock'),
  };
}

/**
 * Compares `tabs` and `settings` by identity, so they must be replaced and never changed in place.
 * Without `before`, everything is derived.
 */
function settle(next: AppState, before?: AppState): AppState {
  const { tabs, activeTabId, qimenTabs, liuyaoTabs, settings, settingsReady } = next;
  const settled = {
    ...next,
    activeQimenTabId: resolveActiveId(qimenTabs, next.activeQimenTabId),
    activeLiuYaoTabId: resolveActiveId(liuyaoTabs, next.activeLiuYaoTabId),
  };
  if (tabs !== before?.tabs || activeTabId !== before.activeTabId) {
    // If no tab has the active id, the first tab is shown but `shushu` stays as it was. A system
    // set by `setShushu` holds until the tabs or the active id change.
    const active = tabs.find((tab) => tab.id === activeTabId);
    settled.activeTab = active ?? tabs[0];
    settled.shushu = active?.shushu ?? next.shushu;
  }
  if (settings !== before?.settings || settingsReady !== before.settingsReady) {
    Object.assign(settled, derivedFromSettings(settings, settingsReady));
  }
  return settled;
}

function setters(store: AppStore): Setters {
  const plain = SET_FIELDS.map((field) => [
    `set${field.charAt(0).toUpperCase()}${field.slice(1)}`,
    (value: unknown) => store.set({ [field]: value }),
  ]);
  return {
    ...(Object.fromEntries(plain) as Omit<Setters, 'setLibraryFilter'>),
    // A filter such as `{ ming: '' }` becomes null, so readers need no check for empty filters.
    setLibraryFilter: (filter) =>
      store.set({ libraryFilter: filter?.ming || filter?.ziwei ? filter : null }),
  };
}

function userActions(store: AppStore): UserActions {
  return {
    loginUser(user) {
      store.set({ user, showLogin: false });
      // Sent after the user is stored, so that listeners already find the new login in the store.
      window.dispatchEvent(new Event('user:login-changed'));
      const { pendingCommunityPage: page } = store.get();
      if (page) store.set({ page, pendingCommunityPage: null });
    },
    async logoutUser() {
      // The user stays signed in here until the call has ended, whether it succeeds or fails.
      await desk.auth.logout().catch(() => {});
      store.set({ user: null });
      window.dispatchEvent(new Event('user:login-changed'));
    },
    updateUserInfo(part) {
      const { user } = store.get();
      if (user) store.set({ user: { ...user, ...part } });
    },
  };
}

/**
 * Without a stored login, or if it cannot be read, the window starts signed out. If a page asked
 * for a login before this was known, the stored one is used.
 */
async function loadUser(store: AppStore, { loginUser }: UserActions): Promise<void> {
  const user = await desk.auth.readLocal().catch(() => null);
  if (user && store.get().showLogin) loginUser(user);
  // If nothing was stored, `user` is left out rather than set to null, which keeps a login made
  // during the read.
  store.set({ ...(user && { user }), userReady: true });
}

/** Signing in or out in one window does so in all of them. */
function followUser(store: AppStore): () => void {
  return desk.auth.onUser((user) => {
    // Must be read before the store changes. New data for the same `uid` updates the user without
    // the event.
    const isOther = user?.uid !== store.get().user?.uid;
    store.set(user ? { user, showLogin: false } : { user });
    if (isOther) window.dispatchEvent(new Event('user:login-changed'));
  });
}
