import type { PersonGroupRow } from '@vondrel/bridge';
import { reportError } from '../../lib/reportError';
import type { PersonEntry } from './personRows';
import type { ArchiveAccess } from './useArchive';

interface Removal {
  removePerson: (entry: PersonEntry) => void;
  /** Its members go with it. */
  removeGroup: (group: PersonGroupRow) => void;
}

/** What was deleted leaves the list at once. */
export function useRemoval({ change }: ArchiveAccess): Removal {
  return {
    removePerson({ row }) {
      desk.db.deletePerson(row.uid).then(
        () =>
          change(({ groups, entries }) => ({
            groups,
            entries: entries.filter((entry) => entry.row.uid !== row.uid),
          })),
        (error: unknown) => reportError('命盘删除失败', error),
      );
    },
    removeGroup({ id }) {
      desk.db.deleteGroup(id).then(
        () =>
          change(({ groups, entries }) => ({
            groups: groups.filter((group) => group.id !== id),
            entries: entries.filter(({ groupId }) => groupId !== id),
          })),
        (error: unknown) => reportError('分组删除失败', error),
      );
    },
  };
}
