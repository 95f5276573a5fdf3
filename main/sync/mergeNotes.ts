import type { NoteRow } from '@vondrel/bridge';
import { msToTimeStr, noteTimeMs } from './noteTime';

/** A local note as the sync reads and writes it. */
export interface SyncNoteRow {
  /** 0 for a note that is new to this device. */
  id: number;
  personUid: string;
  note: string;
  createTime: string;
  updateTime: string;
  noteUid: string;
  chartKey: string;
  noteTime: number;
  deleted: number;
  personName: string;
}

/** A note as the service answers it. */
export interface MergedNote {
  noteUid?: string | null;
  chartKey?: string | null;
  chartName?: string | null;
  note?: string | null;
  deleted?: boolean | null;
  noteTime?: number | null;
}

export interface NoteMerge {
  rows: SyncNoteRow[];
  stats: { adopted: number; kept: number };
}

export function toLocalNoteRow(row: NoteRow): SyncNoteRow {
  return {
    id: row.id,
    personUid: row.personUid ?? '',
    note: row.note ?? '',
    createTime: row.createTime ?? '',
    updateTime: row.updateTime ?? '',
    noteUid: row.noteUid ?? '',
    chartKey: row.chartKey ?? '',
    noteTime: row.noteTime ?? 0,
    deleted: row.deleted ?? 0,
    personName: row.syncName ?? '',
  };
}

/**
 * Lays the service's merged notes over the local ones; the local notes it does not name stay.
 * `personOf` gives the person of a chart key, `keyOf` each person's present key.
 */
export function applyNoteSyncMerged(
  localRows: readonly SyncNoteRow[],
  merged: readonly MergedNote[],
  personOf: ReadonlyMap<string, string>,
  keyOf: ReadonlyMap<string, string>,
): NoteMerge {
  const localByUid = new Map(localRows.map((row) => [row.noteUid, row]));
  const adoptedUids = new Set<string>();
  const adopted: SyncNoteRow[] = [];
  for (const item of merged) {
    if (!item.noteUid) continue;
    adoptedUids.add(item.noteUid);
    const local = localByUid.get(item.noteUid);
    const chartKey = item.chartKey || local?.chartKey || '';
    // Two candidate birth hours of one person share a key: a note stays with the one it is on.
    const stays = local?.personUid && keyOf.get(local.personUid) === chartKey;
    const personUid = (stays ? undefined : personOf.get(chartKey)) ?? local?.personUid ?? '';
    adopted.push({ ...adopt(item, local), noteUid: item.noteUid, chartKey, personUid });
  }
  const kept = localRows.filter((row) => !adoptedUids.has(row.noteUid));
  return {
    rows: [...adopted, ...kept],
    stats: { adopted: adopted.length, kept: kept.length },
  };
}

function adopt(item: MergedNote, local: SyncNoteRow | undefined) {
  const noteTime = Number(item.noteTime) || noteTimeMs(local?.updateTime);
  return {
    id: local?.id ?? 0,
    note: item.note ?? '',
    createTime: local ? local.createTime : msToTimeStr(noteTime),
    updateTime: msToTimeStr(noteTime),
    noteTime,
    deleted: item.deleted ? 1 : 0,
    personName: item.chartName || local?.personName || '',
  };
}
