import { useEffect } from 'react';
import type { ChartTab } from '../../app';
import { sameBirth } from '../../app/tabs/chartTabs';
import { personRowToInput } from '../../birth/personInput';
import type { ChartData } from '../../charts/ziwei/types';

/** Keeps the archive's lists in step with what is opened. Nothing here is worth a message. */
export function useOpenedRecord(tab: ChartTab, birth: ChartData | null): void {
  const { id, uid, shushu, panType } = tab;
  useEffect(() => {
    if (uid) desk.db.touchSnapshot(uid, shushu, panType).catch(() => {});
    // One entry each time the tab is shown, whatever changes in it.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [id, uid]);

  useEffect(() => {
    if (uid && birth) recordChart(uid, birth).catch(() => {});
  }, [uid, birth]);
}

/**
 * The branches of 命宫 and of 紫微, and the eight characters where the archive lacks them. Another
 * birth than the stored one is somebody else's: the hour was stepped, or changed in the archive.
 */
async function recordChart(uid: string, { person, palaces, center }: ChartData): Promise<void> {
  const stored = await desk.db.getPerson(uid);
  if (!stored?.bornDate || !sameBirth(personRowToInput(stored), person)) return;
  const ming = palaces.find((palace) => palace.ming);
  const ziwei = palaces.find(({ mainStars }) => mainStars.some(({ name }) => name === '紫微'));
  if (ming && ziwei) await desk.db.upsertPersonStat(uid, ming.dizhi, ziwei.dizhi);
  const bazi = center.bazi.map(({ gz }) => gz).join('');
  if (!stored.bazi && bazi.length === 8) await desk.db.updatePersonBazi(uid, bazi);
}
