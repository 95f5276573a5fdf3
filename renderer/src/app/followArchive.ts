import type { ArchiveChange } from '@vondrel/bridge';
import { personRowToInput } from '../birth/personInput';
import { reportError } from '../lib/reportError';
import type { SettingActions } from './settings';
import type { AppStore } from './state';
import type { ChartTabActions } from './tabs/chartTabs';

type Actions = Pick<ChartTabActions, 'refreshTabPerson' | 'setTabUid'> &
  Pick<SettingActions, 'refreshMiaoWang'>;

/** Open tabs show what the archive has now, whichever window changed it. */
export function followArchive(store: AppStore, actions: Actions): () => void {
  return desk.db.onChanged(({ subjects, uids, own }) => {
    if (subjects.includes('persons')) void followPersons(store, actions, uids);
    if (subjects.includes('cases')) void followCases(store, uids);
    if (subjects.includes('brightness') && !own) void actions.refreshMiaoWang();
  });
}

/** The uids among these that have changed; without a list any may have. */
function changedOf(uids: readonly (string | undefined)[], changed: ArchiveChange['uids']) {
  return new Set(uids.filter((uid) => uid && (!changed || changed.includes(uid)))) as Set<string>;
}

/** The chart of somebody who was deleted stays, as an unsaved one. */
async function followPersons(store: AppStore, actions: Actions, changed: ArchiveChange['uids']) {
  const open = changedOf(
    store.get().tabs.map(({ uid }) => uid),
    changed,
  );
  for (const uid of open) {
    try {
      const row = await desk.db.getPerson(uid);
      if (row) {
        actions.refreshTabPerson(uid, personRowToInput(row), row.name);
        continue;
      }
      for (const tab of store.get().tabs) if (tab.uid === uid) actions.setTabUid(tab.id, undefined);
    } catch (error) {
      reportError('命盘标签未能随档案更新', error);
    }
  }
}

/** A cast whose case was deleted can be saved again. */
async function followCases(store: AppStore, changed: ArchiveChange['uids']) {
  try {
    const qimen = await goneOf(store.get().qimenTabs, changed, desk.qimen.getCase);
    if (qimen.size > 0) store.set({ qimenTabs: store.get().qimenTabs.map(unsaved(qimen)) });
    const liuyao = await goneOf(store.get().liuyaoTabs, changed, desk.liuyao.getCase);
    if (liuyao.size > 0) store.set({ liuyaoTabs: store.get().liuyaoTabs.map(unsaved(liuyao)) });
  } catch (error) {
    reportError('起盘标签未能随案例更新', error);
  }
}

interface CaseTab {
  savedUid?: string;
}

async function goneOf(
  tabs: readonly CaseTab[],
  changed: ArchiveChange['uids'],
  getCase: (uid: string) => Promise<unknown>,
): Promise<Set<string>> {
  const gone = new Set<string>();
  const saved = tabs.map(({ savedUid }) => savedUid);
  for (const uid of changedOf(saved, changed)) if (!(await getCase(uid))) gone.add(uid);
  return gone;
}

const unsaved =
  (gone: ReadonlySet<string>) =>
  <Tab extends CaseTab>(tab: Tab): Tab =>
    tab.savedUid && gone.has(tab.savedUid) ? { ...tab, savedUid: undefined } : tab;
