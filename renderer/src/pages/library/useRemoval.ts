import type { PersonGroupRow } from '@vondrel/bridge';
import { useActions, useReadApp } from '../../app';
import { reportError } from '../../lib/reportError';
import type { PersonEntry } from './personRows';
import type { ArchiveAccess } from './useArchive';

interface Removal {
  removePerson: (entry: PersonEntry) => void;
  /** Its members go with it. */
  removeGroup: (group: PersonGroupRow, members: readonly PersonEntry[]) => void;
}

/** The open charts of whoever is deleted stay, as unsaved ones. */
export function useRemoval(
  { change, reload }: ArchiveAccess,
  onGroupGone: (group: PersonGroupRow) => void,
): Removal {
  const readApp = useReadApp();
  const { setTabUid } = useActions();
  const forget = (gone: readonly PersonEntry[]) => {
    const uids = new Set(gone.map(({ row }) => row.uid));
    for (const { id, uid } of readApp().tabs) {
      if (uid !== undefined && uids.has(uid)) setTabUid(id, undefined);
    }
    change(({ groups, entries }) => ({
      groups,
      entries: entries.filter(({ row }) => !uids.has(row.uid)),
    }));
    reload();
  };
  return {
    removePerson(entry) {
      desk.db.deletePerson(entry.row.uid).then(
        () => forget([entry]),
        (error: unknown) => reportError('命盘删除失败', error),
      );
    },
    removeGroup(group, members) {
      desk.db.deleteGroup(group.id).then(
        () => {
          onGroupGone(group);
          change((now) => ({ ...now, groups: now.groups.filter(({ id }) => id !== group.id) }));
          forget(members);
        },
        (error: unknown) => reportError('分组删除失败', error),
      );
    },
  };
}
