import { errMsg, type PersonGroupRow } from '@vondrel/bridge';
import { useCallback, useEffect, useRef, useState } from 'react';
import { allPersons } from '../../../archive/longLists';
import { useRereading } from '../../../lib/useRereading';

interface Groups {
  /** In the user's order. */
  rows: readonly PersonGroupRow[];
  /**
   * The number of persons by group id, including deleted groups; null for those without a group.
   */
  counts: ReadonlyMap<number | null, number>;
}

const NONE: Groups = { rows: [], counts: new Map() };

export async function readGroups(): Promise<Groups> {
  const [rows, persons] = await Promise.all([desk.db.listGroups(), allPersons()]);
  const counts = new Map<number | null, number>();
  for (const { groupId } of persons) counts.set(groupId, (counts.get(groupId) ?? 0) + 1);
  return { rows, counts };
}

/** The groups of persons, read again after every change. */
export function useGroups() {
  const [read, setGroups] = useState<Groups>();
  const groups = read ?? NONE;
  const [loadErr, setLoadErr] = useState('');
  const orders = useRef(0);
  const reload = useCallback(() => {
    const known = orders.current;
    return readGroups().then(
      (answer) => {
        if (known !== orders.current) return;
        setGroups(answer);
        setLoadErr('');
      },
      (failure: unknown) => setLoadErr(`读取分组失败：${errMsg(failure)}`),
    );
  }, []);
  useEffect(() => void reload(), [reload]);
  useRereading(['groups', 'persons'], reload);
  /**
   * Shows a new order before it is stored. A running request would bring back the old one, so its
   * answer is dropped.
   */
  const showOrder = (rows: readonly PersonGroupRow[]) => {
    orders.current++;
    setGroups({ ...groups, rows });
  };
  return { ...groups, isRead: read !== undefined || loadErr !== '', loadErr, reload, showOrder };
}
