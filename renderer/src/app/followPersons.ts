import type { ArchiveChange, PersonRow } from '@vondrel/bridge';
import { birthOfRow, personRowToInput } from '../birth/personInput';
import { sameBirth } from '../birth/sameBirth';
import { reportError } from '../lib/reportError';
import type { AppStore } from './state';
import { type ChartTabActions, personAsOpened } from './tabs/chartTabs';
import type { ChartTab } from './types';

type Actions = Pick<ChartTabActions, 'refreshTabPerson' | 'setTabUid' | 'closeTab'>;

/**
 * Open charts show what the archive says of their persons; without a list any of them may have
 * changed. The chart of somebody whom the archive no longer knows stays, as an unsaved one, until
 * the right file is back in its place.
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
    // Of what could not be read nothing is known.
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
    // Older versions drew a chart of a usual date for somebody without one.
    else if (sameBirth(personAsOpened(tab), personRowToInput(row))) actions.closeTab(tab.id);
  }
}
