import { errMsg, type PersonRecord } from '@vondrel/bridge';
import { sameBirth } from '../../birth/sameBirth';
import { shiftDay } from '../../birth/shiftDay';
import { hasOwnHour, storedBirth } from '../../birth/storedBirth';
import type { PersonInput } from '../../birth/types';
import { moveDrafts } from '../../lib/drafts';
import { readSetting } from '../../settings/table';
import type { AppStore } from '../state';
import type { BirthDay, ChartTab, Shushu } from '../types';
import { type SavedPerson, tellOtherWindows } from './savedPerson';
import { type CloseMode, insertAt, replaceTab, tabStrip } from './tabList';

/** A chart to open. `panType` is the user's default style when absent. */
export type ChartRequest = Omit<ChartTab, 'id' | 'panType'> & Partial<Pick<ChartTab, 'panType'>>;

export interface ChartTabActions {
  setActiveTabId: (id: string) => void;
  /** Reuses the tab of a saved person in the same system. Returns the id of the active tab. */
  addTab: (request: ChartRequest) => string;
  /** Takes a tab back from a floating window. */
  insertTab: (tab: ChartTab, index: number) => string;
  closeTab: (id: string) => void;
  closeTabs: (anchorId: string, mode: CloseMode) => void;
  moveTab: (fromIndex: number, toIndex: number) => void;
  /** Links the tab to a person in the archive, or unlinks it and keeps the uid in `lostUid`. */
  setTabUid: (tabId: string, uid: string | undefined) => void;
  /** Updates a person's open charts to the stored data. A changed birth discards stepped hours. */
  refreshTabPerson: (uid: string, person: PersonInput, name?: string) => void;
  /** Links unsaved charts of a person who was just saved to the archive, in all windows. */
  personSaved: (saved: SavedPerson) => void;
  /** The same in this window only. */
  markSaved: (saved: SavedPerson) => void;
  /** Saves the person of a temporary chart; resolves to null if that failed, and tells why. */
  saveTempTab: (tabId: string, onFailure?: (reason: string) => void) => Promise<string | null>;
  /** Resolves to the tab after any running save of its person. */
  settledTab: (tab: ChartTab) => Promise<ChartTab>;
  /** Shows the active tab's person in the other system. */
  switchShushuTab: (shushu: Shushu) => void;
  adjustActiveHour: (delta: number) => void;
  adjustActiveDay: (delta: number) => void;
  /** Restores the birth with which the chart was opened. */
  resetActiveHour: () => void;
}

let made = 100;
const newTabId = () => `t${Date.now()}_${made++}`;

export function chartTabActions(store: AppStore): ChartTabActions {
  const strip = tabStrip<ChartTab>(
    () => ({ tabs: store.get().tabs, activeId: store.get().activeTabId }),
    ({ tabs, activeId }) => store.set({ tabs, activeTabId: activeId }),
  );
  const tabOf = (id: string) => store.get().tabs.find((tab) => tab.id === id);
  const change = (tab: ChartTab) => store.set({ tabs: replaceTab(store.get().tabs, tab) });
  const changeActive = (patch: (tab: ChartTab) => Partial<ChartTab>) => {
    const { activeTab } = store.get();
    if (activeTab) change({ ...activeTab, ...patch(activeTab) });
  };
  const show = (tabs: readonly ChartTab[], tab: ChartTab) => {
    store.set({ tabs, activeTabId: tab.id, shushu: tab.shushu, panType: tab.panType });
    return tab.id;
  };

  /**
   * Saves run one after another. If a person is saved twice, or from both charts, the second save
   * finds the first.
   */
  let saving: Promise<unknown> = Promise.resolve();
  async function savePerson(tab: ChartTab, onFailure?: (reason: string) => void) {
    if (tab.uid) return tab.uid;
    try {
      const { uid } = await desk.db.addPerson(personRecordOf(tab));
      if (!uid) return null;
      const { name, person } = tab;
      actions.personSaved({ uid, name, person, opened: personAsOpened(tab) });
      return uid;
    } catch (error) {
      onFailure?.(errMsg(error));
      return null;
    }
  }

  const actions: ChartTabActions = {
    setActiveTabId: strip.activate,

    addTab(request) {
      const { tabs, settings } = store.get();
      const open = request.uid ? tabs.find((tab) => sameSavedTab(tab, request)) : undefined;
      if (!open) {
        const panType = request.panType ?? readSetting(settings, 'mingpan.type');
        const tab: ChartTab = { ...request, panType, id: newTabId() };
        return show([...tabs, tab], tab);
      }
      if (open.name !== request.name || !sameBirth(open.person, request.person)) {
        const { name, person, origHour, origYmd } = request;
        change({ ...open, name, person, origHour, origYmd });
      }
      store.set({ activeTabId: open.id, shushu: open.shushu });
      return open.id;
    },

    insertTab(tab, index) {
      const { tabs } = store.get();
      const open = tab.uid ? tabs.find((other) => sameSavedTab(other, tab)) : undefined;
      if (open) {
        const { name, person, origHour, origYmd, panType } = tab;
        const merged = { ...open, name, person, origHour, origYmd, panType };
        moveDrafts(tab.id, open.id);
        const others = tabs.filter((other) => other !== open);
        return show(insertAt(others, merged, index), merged);
      }
      const taken = tabs.some((other) => other.id === tab.id);
      const inserted = taken ? { ...tab, id: newTabId() } : tab;
      return show(insertAt(tabs, inserted, index), inserted);
    },

    closeTab: strip.close,
    closeTabs: strip.closeRun,
    moveTab: strip.move,

    setTabUid(tabId, uid) {
      const tab = tabOf(tabId);
      if (tab) change({ ...tab, uid, lostUid: tab.uid ?? tab.lostUid });
    },

    refreshTabPerson(uid, person, name) {
      const tabs = store
        .get()
        .tabs.map((tab) => (tab.uid === uid ? withPerson(tab, person, name ?? tab.name) : tab));
      store.set({ tabs });
    },
    personSaved(saved) {
      actions.markSaved(saved);
      tellOtherWindows(saved);
    },
    markSaved(saved) {
      const tabs = store
        .get()
        .tabs.map((tab) => (isUnsaved(tab, saved) ? savedAs(tab, saved) : tab));
      store.set({ tabs });
    },

    async saveTempTab(tabId, onFailure) {
      const asked = tabOf(tabId);
      if (!asked) return null;
      // The tab may be closed before its save starts.
      const saved = saving.then(() => savePerson(tabOf(tabId) ?? asked, onFailure));
      saving = saved;
      return saved;
    },
    async settledTab(tab) {
      await saving;
      return tabOf(tab.id) ?? tab;
    },

    switchShushuTab(shushu) {
      const { activeTab: current, tabs, settings } = store.get();
      if (!current) return store.set({ shushu });
      const other = tabs.find((tab) => tab.shushu === shushu && samePerson(tab, current));
      const { name, uid, isInferred, isOfPresent, person, origHour, origYmd } = current;
      if (other) {
        // 八字 has no step buttons, so it takes over the steps of the chart from which it is
        // opened.
        if (shushu === 'char8' && !sameBirth(other.person, person)) {
          change({ ...other, person, origHour, origYmd });
        }
        store.set({ activeTabId: other.id });
        if (shushu === 'ziwei') store.set({ panType: readSetting(settings, 'mingpan.type') });
      } else {
        const made = { isInferred, isOfPresent };
        actions.addTab({ name, uid, ...made, person, origHour, origYmd, shushu });
      }
    },

    adjustActiveHour(delta) {
      changeActive(({ person }) => ({
        person: { ...person, hour: (((person.hour + delta) % 24) + 24) % 24 },
      }));
    },
    adjustActiveDay(delta) {
      changeActive(({ person, origYmd }) => ({
        person: { ...person, ...dayAfter(person, delta) },
        origYmd: origYmd ?? birthDayOf(person),
      }));
    },
    resetActiveHour() {
      const { activeTab: active, tabs } = store.get();
      if (!active) return;
      // 八字 follows the steps of 紫微, so the person's other chart is reset, too.
      const isReset = (tab: ChartTab) =>
        isStepped(tab) &&
        (tab === active || (tab.shushu !== active.shushu && samePerson(tab, active)));
      store.set({
        tabs: tabs.map((tab) => (isReset(tab) ? { ...tab, person: personAsOpened(tab) } : tab)),
      });
    },
  };
  return actions;
}

type SavedTab = Pick<ChartTab, 'uid' | 'shushu'>;
const sameSavedTab = (a: SavedTab, b: SavedTab) => a.uid === b.uid && a.shushu === b.shushu;

/** Compares the uids, or the names and original births if a uid is missing. */
export function samePerson(a: ChartTab, b: ChartTab): boolean {
  if (a.uid && b.uid) return a.uid === b.uid;
  return a.name === b.name && sameBirth(personAsOpened(a), personAsOpened(b));
}

const isUnsaved = (tab: ChartTab, { name, opened, person }: SavedPerson) =>
  !tab.uid &&
  tab.name === name &&
  [opened, person].some((birth) => sameBirth(personAsOpened(tab), birth));

/**
 * Returns the tab after its person was saved. The board stays as it is, and 重置 now leads to the
 * saved birth. 八字 has no 重置, so it shows the saved birth at once.
 */
function savedAs(tab: ChartTab, { uid, person }: SavedPerson): ChartTab {
  const saved = { ...tab, uid, origHour: person.hour, origYmd: birthDayOf(person) };
  return tab.shushu === 'char8' ? { ...saved, person } : saved;
}

/** Updates the tab to the stored data. Steps are kept unless the stored birth has changed. */
function withPerson(tab: ChartTab, person: PersonInput, name: string): ChartTab {
  if (!sameBirth(personAsOpened(tab), person)) {
    return { ...tab, name, person, origHour: person.hour, origYmd: undefined };
  }
  const { name: known, cityName, isHourUnknown } = person;
  const told = { ...tab.person, name: known, cityName, isHourUnknown };
  const isTold =
    tab.person.name === known &&
    tab.person.cityName === cityName &&
    tab.person.isHourUnknown === isHourUnknown;
  return tab.name === name && isTold ? tab : { ...tab, name, person: told };
}

/** Whether the chart shows another hour or day than that of the birth. */
export const isStepped = (tab: ChartTab): boolean => !sameBirth(personAsOpened(tab), tab.person);

/**
 * The saved person whose birth the chart shows. Undefined if the hour or day was stepped, because
 * the archive doesn't have that birth.
 */
export const shownPersonUid = (tab: ChartTab): string | undefined =>
  isStepped(tab) ? undefined : tab.uid;

export function personAsOpened({ person, origHour, origYmd }: ChartTab): PersonInput {
  return { ...person, ...origYmd, hour: origHour };
}

function birthDayOf({ year, month, day, isLeap, dateType }: PersonInput): BirthDay {
  return dateType === 'lunar'
    ? { year, month, day, isLeap: isLeap === true }
    : { year, month, day };
}

/** `PersonInput` marks a leap month with a flag, `shiftDay` with a negative month. */
function dayAfter(person: PersonInput, delta: number): BirthDay {
  const { year, dateType, day } = person;
  const lunar = dateType === 'lunar';
  const month = lunar && person.isLeap ? -person.month : person.month;
  const next = shiftDay({ year, month, day, dateType }, delta);
  if (!lunar) return next;
  return { ...next, month: Math.abs(next.month), isLeap: next.month < 0 };
}

function personRecordOf({ name, person }: ChartTab): PersonRecord {
  const { longitude } = person;
  const record: PersonRecord = {
    groupId: null,
    name,
    gender: person.gender === 'male' ? 1 : 0,
    ...storedBirth(person, hasOwnHour(person)),
  };
  if (longitude === undefined) return record;
  return {
    ...record,
    city: person.cityName ?? null,
    longitude,
    latitude: person.latitude ?? null,
  };
}
