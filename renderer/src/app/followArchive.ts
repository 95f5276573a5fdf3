import type { ArchiveChange, LiuYaoCaseRow } from '@vondrel/bridge';
import { personRowToInput } from '../birth/personInput';
import { reportError } from '../lib/reportError';
import { followStoredSettings, rereadSettings, type SettingActions } from './settings';
import type { AppStore } from './state';
import { type ChartTabActions, showsPerson } from './tabs/chartTabs';
import type { ChartTab } from './types';

type Actions = Pick<ChartTabActions, 'refreshTabPerson' | 'setTabUid'> &
  Pick<SettingActions, 'refreshMiaoWang'>;

/**
 * Open tabs show what the archive has now, whichever window changed it. They are asked about at the
 * start too: another file may be in use since they were left.
 */
export function followArchive(store: AppStore, actions: Actions): () => void {
  void followPersons(store, actions, undefined);
  void followCases(store, undefined);
  return desk.db.onChanged(({ subjects, uids, own }) => {
    if (!uids) void rereadSettings(store);
    else if (subjects.includes('settings') && !own) void followStoredSettings(store);
    if (subjects.includes('persons')) void followPersons(store, actions, uids);
    if (subjects.includes('cases')) void followCases(store, uids);
    if (subjects.includes('brightness') && !own) void actions.refreshMiaoWang();
  });
}

/** The uids among these that have changed; without a list any may have. */
function changedOf(uids: readonly (string | undefined)[], changed: ArchiveChange['uids']) {
  return new Set(uids.filter((uid) => uid && (!changed || changed.includes(uid)))) as Set<string>;
}

/**
 * The chart of somebody who was deleted stays, as an unsaved one. So does one that another archive
 * does not know, until the right file is back in its place. Hours and days that the user has stepped
 * stay too, unless the person is known to have changed.
 */
async function followPersons(store: AppStore, actions: Actions, changed: ArchiveChange['uids']) {
  const uidOf = (tab: ChartTab) => tab.uid ?? (changed ? undefined : tab.lostUid);
  for (const uid of changedOf(store.get().tabs.map(uidOf), changed)) {
    try {
      const row = await desk.db.getPerson(uid);
      const tabs = store.get().tabs.filter((tab) => uidOf(tab) === uid);
      if (!row) {
        for (const { id } of tabs) actions.setTabUid(id, undefined, changed ? undefined : uid);
        continue;
      }
      for (const tab of tabs) if (!tab.uid) actions.setTabUid(tab.id, uid);
      const person = personRowToInput(row);
      if (changed || !tabs.every((tab) => showsPerson(tab, person))) {
        actions.refreshTabPerson(uid, person, row.name);
      }
    } catch (error) {
      reportError('命盘标签未能随档案更新', error);
    }
  }
}

/** A cast whose case was deleted can be saved again; others show what their case says now. */
async function followCases(store: AppStore, changed: ArchiveChange['uids']) {
  try {
    const { qimenTabs, liuyaoTabs } = store.get();
    const qimen = await followed(qimenTabs, changed, desk.qimen.getCase);
    if (qimen) store.set({ qimenTabs: store.get().qimenTabs.map(qimen) });
    const liuyao = await followed(liuyaoTabs, changed, desk.liuyao.getCase);
    if (liuyao) store.set({ liuyaoTabs: store.get().liuyaoTabs.map(liuyao) });
  } catch (error) {
    reportError('起盘标签未能随案例更新', error);
  }
}

interface CaseTab {
  savedUid?: string;
  lostUid?: string;
  category: string;
  /** That of a hexagram names its category too. */
  chart?: { category?: string };
  feedback?: string;
  storedFeedback?: string;
}

/** What becomes of each tab; undefined when all of them can stay as they are. */
async function followed(
  tabs: readonly CaseTab[],
  changed: ArchiveChange['uids'],
  getCase: (
    uid: string,
  ) => Promise<Pick<LiuYaoCaseRow, 'category' | 'feedback'> | null | undefined>,
) {
  const uidOf = (tab: CaseTab) => tab.savedUid ?? (changed ? undefined : tab.lostUid);
  const cases = new Map<string, Awaited<ReturnType<typeof getCase>>>();
  for (const uid of changedOf(tabs.map(uidOf), changed)) cases.set(uid, await getCase(uid));
  const follow = <Tab extends CaseTab>(tab: Tab): Tab => {
    const uid = uidOf(tab);
    if (!uid || !cases.has(uid)) return tab;
    const row = cases.get(uid);
    if (!row) {
      if (!tab.savedUid) return tab;
      const lostUid = changed ? undefined : uid;
      return { ...tab, savedUid: undefined, lostUid, storedFeedback: undefined };
    }
    const bound = tab.savedUid ? tab : { ...tab, savedUid: uid, lostUid: undefined };
    return withFeedback(withCategory(bound, row.category ?? ''), row.feedback ?? '');
  };
  return tabs.some((tab) => follow(tab) !== tab) ? follow : undefined;
}

function withCategory<Tab extends CaseTab>(tab: Tab, category: string): Tab {
  if (tab.category === category) return tab;
  return { ...tab, category, ...(tab.chart && { chart: { ...tab.chart, category } }) };
}

/** 验卦 of a hexagram. What the user has typed there and not saved yet stays. */
function withFeedback<Tab extends CaseTab>(tab: Tab, stored: string): Tab {
  const { chart, feedback = '', storedFeedback = '' } = tab;
  if (!chart || tab.storedFeedback === stored) return tab;
  return {
    ...tab,
    storedFeedback: stored,
    feedback: feedback === storedFeedback ? stored : feedback,
  };
}
