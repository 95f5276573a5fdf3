import type { KbEntryRow } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useArchiveChange } from '../../lib/useArchiveChange';

/**
 * Stored rows, read when the tab opens, when `key` changes and whenever the archive does. A reading
 * that fails leaves what was there.
 */
export function useRowList(load: () => Promise<KbEntryRow[]>, key: string) {
  const [rows, setRows] = useState<readonly KbEntryRow[]>();
  const latest = useRef(0);
  const reload = async () => {
    const run = ++latest.current;
    const read = await load().catch(() => undefined);
    if (read && run === latest.current) setRows(read);
  };
  const start = useEffectEvent(reload);
  useEffect(() => {
    void start();
    return () => {
      latest.current = -1;
    };
  }, [key]);
  useArchiveChange(['knowledge'], () => void reload());
  return { rows, reload };
}
