import type { PersonGroupRow } from '@vondrel/bridge';
import { allNoteCounts, allPersons, allPersonStats, forgetLists } from '../../archive/longLists';
import { reportError } from '../../lib/reportError';
import { useLoading } from '../../ui/useLoading';
import { type PersonEntry, personEntries } from './personRows';

export interface Archive {
  groups: readonly PersonGroupRow[];
  /** The persons of all groups, the latest first. */
  entries: readonly PersonEntry[];
}

export interface ArchiveAccess {
  /** Undefined until the first answer. */
  archive: Archive | undefined;
  /** Why the archive couldn't be read. */
  error: string;
  /** Reads everything again, also what seems unchanged. */
  reload: () => void;
  /** Optimistic update; the store is read again afterwards. */
  change: (edit: (now: Archive) => Archive) => void;
}

/** Everything that the Library lists, read once a visit and after each change. */
export function useArchive(): ArchiveAccess {
  const { value, error, reload, change } = useLoading(readArchive, [], {
    subjects: ['persons', 'groups', 'personStats', 'notes'],
  });
  return {
    archive: value,
    error: error && `读取档案失败：${error}`,
    reload: () => {
      forgetLists();
      void reload();
    },
    change,
  };
}

async function readArchive(): Promise<Archive> {
  const [groups, persons, stats, noteCounts] = await Promise.all([
    desk.db.listGroups(),
    allPersons(),
    allPersonStats().catch((error: unknown) => {
      reportError('命盘统计读取失败', error);
      return [];
    }),
    allNoteCounts().catch((error: unknown) => {
      reportError('批注数读取失败', error);
      return [];
    }),
  ]);
  return { groups, entries: personEntries(persons, stats, noteCounts) };
}
