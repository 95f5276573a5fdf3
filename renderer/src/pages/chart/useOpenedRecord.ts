import { useEffect } from 'react';
import type { ChartTab } from '../../app';
import type { ChartData } from '../../chart/types';

/** Keeps the archive's lists in step with what is opened. Nothing here is worth a message. */
export function useOpenedRecord(tab: ChartTab, birth: ChartData | null): void {
  const { id, uid, shushu, panType } = tab;
  useEffect(() => {
    if (uid) desk.db.touchSnapshot(uid, shushu, panType).catch(() => {});
    // One entry each time the tab is shown, whatever changes in it.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [id, uid]);

  // A stepped hour or day is somebody else's birth.
  const own = showsOwnBirth(tab) ? birth : null;
  useEffect(() => {
    if (uid && own) recordChart(uid, own).catch(() => {});
  }, [uid, own]);
}

function showsOwnBirth({ person, origHour, origYmd }: ChartTab): boolean {
  if (person.hour !== origHour) return false;
  if (!origYmd) return true;
  const { year, month, day, isLeap } = person;
  return (
    year === origYmd.year &&
    month === origYmd.month &&
    day === origYmd.day &&
    (person.dateType === 'solar' || !isLeap === !origYmd.isLeap)
  );
}

/** The branches of 命宫 and of 紫微, and the eight characters where the archive lacks them. */
async function recordChart(uid: string, { palaces, center }: ChartData): Promise<void> {
  const ming = palaces.find((palace) => palace.ming);
  const ziwei = palaces.find(({ mainStars }) => mainStars.some(({ name }) => name === '紫微'));
  if (ming && ziwei) await desk.db.upsertPersonStat(uid, ming.dizhi, ziwei.dizhi);
  const bazi = center.bazi.map(({ gz }) => gz).join('');
  const person = await desk.db.getPerson(uid);
  if (person && !person.bazi && bazi.length === 8) await desk.db.updatePersonBazi(uid, bazi);
}
