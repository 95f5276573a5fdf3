import type { ArchiveChange, ArchiveSubject } from '@vondrel/bridge';
import { useEffect, useEffectEvent } from 'react';

/**
 * Calls back when one of these subjects has changed in the archive, whichever window did it. An
 * editor passes over its `own` changes: it may hold more than what was stored.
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
