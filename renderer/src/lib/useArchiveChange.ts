import type { ArchiveChange, ArchiveSubject } from '@vondrel/bridge';
import { useEffect, useEffectEvent } from 'react';

/**
 * Calls `onChange` when this or another window changes one of these subjects in the archive. An
 * editor ignores changes with `own`, because it may hold newer text than was stored.
 */
export function useArchiveChange(
  subjects: readonly ArchiveSubject[],
  onChange: (change: ArchiveChange) => void,
): void {
  const hear = useEffectEvent((change: ArchiveChange) => {
    if (change.subjects.some((subject) => subjects.includes(subject))) onChange(change);
  });
  useEffect(() => desk.db.onChanged((change) => hear(change)), []);
}
