/*
 * Turns what a topic carries into input for the chart components: a saved board into a `Snapshot`,
 * a birth into a `PersonInput`. Both readers return null for unusable data, so callers can fall
 * back.
 */
import type { ConsultDetail, FateInfo } from '@vondrel/bridge';
import type { LiuYaoChart } from '@vondrel/liuyao';
import type { QimenChart } from '@vondrel/qimen';
import type { PersonInput } from '../../birth/types';
import { readStoredChart } from '../../charts/liuyao/storedChart';

export type Snapshot =
  | { kind: 'LIUYAO'; chart: LiuYaoChart }
  | { kind: 'QIMEN'; chart: QimenChart };

/** The board of a saved case; null if it can't be read. */
export function readSnapshot(caseType = '', caseJson = ''): Snapshot | null {
  // A topic without a case is normal, so it returns before anything is logged.
  if (!caseJson) return null;
  try {
    if (caseType === 'LIUYAO') return { kind: caseType, chart: readStoredChart(caseJson) };
    if (caseType === 'QIMEN') return { kind: caseType, chart: readQimen(caseJson) };
  } catch (error) {
    console.error('[consultation] 盘面快照解析失败:', error);
  }
  return null;
}

/** Other users send these boards, so their structure is checked before they are drawn. */
function readQimen(json: string): QimenChart {
  const chart = JSON.parse(json) as Partial<QimenChart> | null;
  // The text 'null' parses to null; the fallback lets it fail the check below.
  const { palaces } = chart ?? {};
  // `every` is true for an empty array, hence the length check. A null entry gives `undefined >
  // 0`, which is false.
  const isWhole =
    Array.isArray(palaces) && palaces.length > 0 && palaces.every((one) => one?.gong > 0);
  if (!isWhole) throw new Error('盘面不完整');
  return chart as QimenChart;
}

/** The birth attached to a topic; null without a date. */
export function personOfFate(fate: FateInfo): PersonInput | null {
  const isLunar = fate.dateType === 1;
  // '1990-06-15 08:30' splits into the date and '08:30'.
  const [date = '', time = ''] = ((isLunar ? fate.lunarDate : fate.solarDate) || '').split(' ');
  const [year = NaN, month, day] = date.split('-').map(Number);
  // Month or day 0 fails here as well as NaN, so '1990-00-06' gives null.
  if (!date || !Number.isFinite(year) || !month || !day) return null;
  // An empty time gives 0 and undefined, and both end up as 0 below.
  const [hour, minute] = time.split(':').map(Number);
  return {
    name: fate.fateName || '命盘',
    gender: fate.gender === 1 ? 'male' : 'female',
    year,
    month,
    day,
    hour: hour || 0,
    minute: minute || 0,
    dateType: isLunar ? 'lunar' : 'solar',
    isLeap: fate.leapMonth === 1,
  };
}

/**
 * A birth decides the title even if a case is drawn.
 */
export function chartTitle(
  { fateInfo, caseTitle }: ConsultDetail,
  snapshot: Snapshot | null,
): string {
  if (fateInfo) return `命盘${fateInfo.fateName ? ` · ${fateInfo.fateName}` : ''}`;
  return caseTitle || (snapshot?.kind === 'QIMEN' ? '奇门盘' : '六爻卦盘');
}
