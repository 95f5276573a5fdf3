import { errMsg, type PersonGroupRow } from '@vondrel/bridge';
import { useCallback, useEffect, useRef, useState } from 'react';
import { allNoteCounts, allPersons, allPersonStats, forgetLists } from '../../archive/longLists';
import { reportError } from '../../lib/reportError';
import { useRereading } from '../../lib/useRereading';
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
  const [archive, setArchive] = useState<Archive>();
  const [error, setError] = useState('');
  const latest = useRef(0);

  const read = useCallback(() => {
    const load = ++latest.current;
    return readArchive().then(
      // Drops the answer if a newer request was sent meanwhile.
      (answer) => {
        if (load === latest.current) setArchive(answer);
      },
      (failure: unknown) => {
        reportError('档案读取失败', failure);
        if (load === latest.current) setError(`读取档案失败：${errMsg(failure)}`);
      },
    );
  }, []);
  useEffect(() => {
    void read();
    return () => {
      latest.current = -1;
    };
  }, [read]);
  useRereading(['persons', 'groups', 'personStats', 'notes'], read);
  const reload = useCallback(() => {
    forgetLists();
    void read();
  }, [read]);

  const change = (edit: (now: Archive) => Archive) => {
    // Drops the answer of a running request, which would briefly show the old state again.
    latest.current++;
    setArchive((now) => now && edit(now));
  };
  return { archive, error, reload, change };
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
