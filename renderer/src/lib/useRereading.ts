import type { ArchiveSubject } from '@vondrel/bridge';
import { useEffect, useEffectEvent } from 'react';

/**
 * Calls `read` when one of these subjects has changed in the archive. Changes during a read lead to
 * one more read afterwards, not to one each.
 */
export function useRereading(subjects: readonly ArchiveSubject[], read: () => Promise<void>): void {
  const isRead = useEffectEvent((subject: ArchiveSubject) => subjects.includes(subject));
  const reread = useEffectEvent(read);
  useEffect(() => {
    let isReading = false;
    let isOutdated = false;
    const follow = async () => {
      isOutdated = true;
      if (isReading) return;
      isReading = true;
      try {
        while (isOutdated) {
          isOutdated = false;
          await reread();
        }
      } finally {
        isReading = false;
      }
    };
    return desk.db.onChanged((change) => {
      if (change.subjects.some((subject) => isRead(subject))) void follow();
    });
  }, []);
}
