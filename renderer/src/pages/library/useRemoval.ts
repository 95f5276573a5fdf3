import { errMsg, type PersonGroupRow } from '@vondrel/bridge';
import { reportError } from '../../lib/reportError';
import { useDialog } from '../../ui/DialogProvider';
import type { PersonEntry } from './personRows';
import type { ArchiveAccess } from './useArchive';

interface Removal {
  removePerson: (entry: PersonEntry) => void;
  /** Deletes the group and its members. */
  removeGroup: (group: PersonGroupRow) => void;
}

/** Removes deleted rows from the list at once, and restores them if the store refuses. */
export function useRemoval({ archive, change, reload }: ArchiveAccess): Removal {
  const { alert } = useDialog();
  const fail = (what: string) => (error: unknown) => {
    reportError(what, error);
    // Restores the old list directly, because the store may not be readable either.
    if (archive) change(() => archive);
    reload();
    void alert(`${what}：${errMsg(error)}`);
  };
  return {
    removePerson({ row }) {
      change(({ groups, entries }) => ({
        groups,
        entries: entries.filter((entry) => entry.row.uid !== row.uid),
      }));
      desk.db.deletePerson(row.uid).catch(fail('命盘删除失败'));
    },
    removeGroup({ id }) {
      change(({ groups, entries }) => ({
        groups: groups.filter((group) => group.id !== id),
        entries: entries.filter(({ groupId }) => groupId !== id),
      }));
      desk.db.deleteGroup(id).catch(fail('分组删除失败'));
    },
  };
}
