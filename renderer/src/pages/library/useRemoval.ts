import { errMsg, type PersonGroupRow } from '@vondrel/bridge';
import { reportError } from '../../lib/reportError';
import { useDialog } from '../../ui/DialogProvider';
import type { PersonEntry } from './personRows';
import type { ArchiveAccess } from './useArchive';

interface Removal {
  removePerson: (entry: PersonEntry) => void;
  /** Its members go with it. */
  removeGroup: (group: PersonGroupRow) => void;
}

/** What was deleted leaves the list at once. */
export function useRemoval({ change }: ArchiveAccess): Removal {
  const { alert } = useDialog();
  const fail = (what: string) => (error: unknown) => {
    reportError(what, error);
    void alert(`${what}：${errMsg(error)}`);
  };
  return {
    removePerson({ row }) {
      desk.db.deletePerson(row.uid).then(
        () =>
          change(({ groups, entries }) => ({
            groups,
            entries: entries.filter((entry) => entry.row.uid !== row.uid),
          })),
        fail('命盘删除失败'),
      );
    },
    removeGroup({ id }) {
      desk.db.deleteGroup(id).then(
        () =>
          change(({ groups, entries }) => ({
            groups: groups.filter((group) => group.id !== id),
            entries: entries.filter(({ groupId }) => groupId !== id),
          })),
        fail('分组删除失败'),
      );
    },
  };
}
