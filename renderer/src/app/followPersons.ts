import type { ArchiveChange, PersonRow } from '@vondrel/bridge';
import { birthOfRow, personRowToInput } from '../birth/personInput';
import { sameBirth } from '../birth/sameBirth';
import { reportError } from '../lib/reportError';
import type { AppStore } from './state';
import { type ChartTabActions, personAsOpened } from './tabs/chartTabs';
import type { ChartTab } from './types';

type Actions = Pick<ChartTabActions, 'refreshTabPerson' | 'setTabUid' | 'closeTab'>;

/**
 * Updates open charts to the stored data of their persons. Without `changed`, any person may have
 * changed. If the archive no longer has the person, the chart stays open as an unsaved one and is
 * linked again when the person is back.
 */
export async function followPersons(
  store: AppStore,
  actions: Actions,
  changed: ArchiveChange['uids'],
): Promise<void> {
  const uidsOf = ({ uid, lostUid }: ChartTab): string[] =>
    (changed ? [uid] : [uid, lostUid]).filter(
      (each) => each !== undefined && (!changed || changed.includes(each)),
    ) as string[];
  const rows = new Map<string, PersonRow | null>();
  for (const uid of new Set(store.get().tabs.flatMap(uidsOf))) {
    try {
      rows.set(uid, (await desk.db.getPerson(uid)) ?? null);
    } catch (error) {
      reportError('命盘标签未能随档案更新', error);
    }
  }
  for (const tab of store.get().tabs) {
    const uids = uidsOf(tab);
    // Skips tabs whose person could not be read.
    if (uids.length === 0 || !uids.every((uid) => rows.has(uid))) continue;
    const uid = uids.find((each) => rows.get(each));
    const row = uid && rows.get(uid);
    if (!row) {
      if (tab.uid) actions.setTabUid(tab.id, undefined);
      continue;
    }
    if (uid !== tab.uid) actions.setTabUid(tab.id, uid);
    const birth = birthOfRow(row);
    if (birth) actions.refreshTabPerson(uid, birth, row.name);
    // Older versions filled in a default date for persons without one. Such a chart is closed.
    else if (sameBirth(personAsOpened(tab), personRowToInput(row))) actions.closeTab(tab.id);
  }
}
