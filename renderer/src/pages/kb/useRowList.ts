import type { KbEntryRow } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useArchiveChange } from '../../lib/useArchiveChange';

/**
 * Stored rows, read when the tab opens, when `key` changes and after each change in the archive. If
 * reading fails, the old rows stay.
 */
export function useRowList(load: () => Promise<KbEntryRow[]>, key: string) {
  const [rows, setRows] = useState<readonly KbEntryRow[]>();
  const latest = useRef<symbol>(undefined);
  const reload = async () => {
    const run = Symbol('run');
    latest.current = run;
    const read = await load().catch(() => undefined);
    if (read && run === latest.current) setRows(read);
  };
  const start = useEffectEvent(reload);
  useEffect(() => {
    void start();
    return () => {
      latest.current = undefined;
    };
  }, [key]);
  useArchiveChange(['knowledge'], () => void reload());
  return { rows, reload };
}
