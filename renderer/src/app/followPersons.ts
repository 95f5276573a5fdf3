import type { ArchiveChange } from '@vondrel/bridge';
import { birthOfRow, personRowToInput } from '../birth/personInput';
import { sameBirth } from '../birth/sameBirth';
import { readShownRows } from './readShownRows';
import type { AppStore } from './state';
import { type ChartTabActions, personAsOpened } from './tabs/chartTabs';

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
  const { tabs } = store.get();
  const failure = '命盘标签未能随档案更新';
  const rowOf = await readShownRows(tabs, changed, desk.db.getPerson, failure);
  for (const tab of store.get().tabs) {
    const found = rowOf(tab);
    if (found === undefined) continue;
    if (!found) {
      if (tab.uid) actions.setTabUid(tab.id, undefined);
      continue;
    }
    const { uid, row } = found;
    if (uid !== tab.uid) actions.setTabUid(tab.id, uid);
    const birth = birthOfRow(row);
    if (birth) actions.refreshTabPerson(uid, birth, row.name);
    // Builds before 1.0.0 filled in a default date for persons without one. Such a chart is closed.
    else if (sameBirth(personAsOpened(tab), personRowToInput(row))) actions.closeTab(tab.id);
  }
}
