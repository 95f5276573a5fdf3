/*
 * Routes changes of the archive to the code that refreshes settings, charts, boards and
 * brightness. Persons and cases are followed even if this window made the change, while `own`
 * spares it from reading back its own settings and brightness.
 */
import { followCases, followCategory } from './followCases';
import { followPersons } from './followPersons';
import { followStoredSettings, rereadSettings, type SettingActions } from './settings';
import type { AppStore } from './state';
import type { ChartTabActions } from './tabs/chartTabs';
import { onSavedElsewhere } from './tabs/savedPerson';

type Actions = Pick<ChartTabActions, 'refreshTabPerson' | 'setTabUid' | 'closeTab' | 'markSaved'> &
  Pick<SettingActions, 'refreshMiaoWang'>;

/**
 * Updates open tabs when any window changes the archive, and once at the start, because another
 * database may have been opened since the last session.
 */
export function followArchive(store: AppStore, actions: Actions): () => void {
  void followPersons(store, actions, undefined);
  void followCases(store, undefined);
  const endSaved = onSavedElsewhere(actions.markSaved);
  const endChanged = desk.db.onChanged(({ subjects, uids, categories = [], own }) => {
    // Without `uids` anything may have changed, so the settings are read again whatever the
    // subjects say. An empty list is still a list and takes the second branch.
    if (!uids) void rereadSettings(store);
    else if (subjects.includes('settings') && !own) void followStoredSettings(store);
    if (subjects.includes('persons')) void followPersons(store, actions, uids);
    for (const moved of categories) followCategory(store, moved);
    if (subjects.includes('cases')) void followCases(store, uids);
    if (subjects.includes('brightness') && !own) void actions.refreshMiaoWang();
  });
  return () => {
    endSaved();
    endChanged();
  };
}
