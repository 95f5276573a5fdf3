import type { EmptiedPerson, NoteRow } from '@vondrel/bridge';
import { msToTimeStr, noteTimeMs } from '../db/noteTime';
import type { NoteOwners } from './noteOwners';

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

/** A note as the service returns it. */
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
  /**
   * Persons whose last notes were deleted elsewhere. These deletions are not in `rows`, because the
   * user decides about them first.
   */
  emptied: EmptiedPerson[];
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
 * Applies the service's merged notes to the local ones; local notes that `merged` lacks stay.
 * `lastSync` is when this archive was last synchronised, in milliseconds.
 */
export function applyNoteSyncMerged(
  localRows: readonly SyncNoteRow[],
  merged: readonly MergedNote[],
  owners: NoteOwners,
  lastSync = Infinity,
): NoteMerge {
  const localByUid = new Map(localRows.map((row) => [row.noteUid, row]));
  const adopted = new Map<string, SyncNoteRow>();
  for (const item of merged) {
    if (!item.noteUid) continue;
    const local = localByUid.get(item.noteUid);
    const chartKey = item.chartKey || local?.chartKey || '';
    const former = local?.personUid ?? '';
    const personUid = owners.persons.has(former)
      ? owners.personStill(former, chartKey)
      : (owners.personOf(chartKey) ?? former);
    const row = { ...adopt(item, local), noteUid: item.noteUid, chartKey, personUid };
    adopted.set(item.noteUid, row);
  }
  const kept = localRows.filter((row) => !adopted.has(row.noteUid));
  const emptied = emptiedPersons(localByUid, adopted, kept, owners, lastSync);
  for (const { noteUid } of emptied.flatMap(({ notes }) => notes)) adopted.delete(noteUid);
  return {
    rows: [...adopted.values(), ...kept],
    stats: { adopted: adopted.size, kept: kept.length },
    emptied,
  };
}

function adopt(item: MergedNote, local: SyncNoteRow | undefined) {
  const time = Number(item.noteTime) || noteTimeMs(local?.updateTime);
  const fields = { id: local?.id ?? 0, createTime: local ? local.createTime : msToTimeStr(time) };
  if (item.deleted) {
    // Builds before 1.0.0 send the text of a deleted note. The emptied one replaces it if it is
    // newer.
    const noteTime = item.note ? time + 1 : time;
    const updateTime = msToTimeStr(time);
    return { ...fields, note: '', updateTime, noteTime, deleted: 1, personName: '' };
  }
  return {
    ...fields,
    note: item.note ?? '',
    updateTime: msToTimeStr(time),
    noteTime: time,
    deleted: 0,
    personName: item.chartName || local?.personName || '',
  };
}

/**
 * Persons who lost their last notes to deletions on another computer; the service doesn't tell if
 * the person was deleted too. Notes written here since the last sync don't count, because the other
 * computer never had them.
 */
function emptiedPersons(
  localByUid: ReadonlyMap<string, SyncNoteRow>,
  adopted: ReadonlyMap<string, SyncNoteRow>,
  kept: readonly SyncNoteRow[],
  { persons }: NoteOwners,
  lastSync: number,
): EmptiedPerson[] {
  const inUse = new Set<string>();
  for (const { deleted, personUid } of adopted.values()) if (!deleted) inUse.add(personUid);
  for (const { deleted, personUid, noteTime } of kept)
    if (!deleted && noteTime <= lastSync) inUse.add(personUid);

  const emptied = new Map<string, EmptiedPerson>();
  for (const { noteUid, deleted, noteTime } of adopted.values()) {
    const local = localByUid.get(noteUid);
    const person = persons.get(local?.personUid ?? '');
    if (!deleted || !local || local.deleted || !person || inUse.has(person.uid)) continue;
    const { uid, name } = person;
    const found = emptied.get(uid) ?? { uid, name, notes: [] };
    found.notes.push({ noteUid, noteTime });
    emptied.set(uid, found);
  }
  return [...emptied.values()];
}
