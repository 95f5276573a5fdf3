/*
 * Stores chart tags and one summary text per person uid. A person can have many tag rows, while a
 * second summary for the same uid overwrites the first. The functions run single statements on the
 * shared connection, and the handlers wrap two of them so that a row that was not found or not
 * inserted arrives as null instead of undefined.
 */
import type { MingpanTagRow, PanSummaryRow } from '@vondrel/bridge';
import { changedRow } from '../changedRow';
import { getDb } from '../connection';
import { timeStamp } from '../stamps';

/** Undefined if the chart has the tag already. */
export function addMingpanTag(
  personUid: string,
  tag: string,
  kind?: string | null,
  source?: string | null,
): MingpanTagRow | undefined {
  // `or ignore` drops a row that breaks a unique constraint, and then `returning` yields nothing,
  // hence undefined. Only null and undefined take the defaults; an empty kind or source is stored
  // as given.
  return changedRow<MingpanTagRow>(
    `insert or ignore into mingpan_tag (personUid, tag, kind, source, createTime)
     values (?, ?, ?, ?, ?) returning *`,
    personUid,
    tag,
    kind ?? 'geju',
    source ?? 'ai',
    timeStamp(),
  );
}

export function listMingpanTags(personUid: string): MingpanTagRow[] {
  return getDb()
    .prepare<[string], MingpanTagRow>(
      'select * from mingpan_tag where personUid = ? order by id desc',
    )
    .all(personUid);
}

function deleteMingpanTag(id: number): void {
  getDb().prepare('delete from mingpan_tag where id = ?').run(id);
}

export function upsertPanSummary(
  personUid: string,
  summary: string,
  keywords?: string | null,
): void {
  // Nothing is merged: a call without keywords replaces the stored ones with ''.
  getDb()
    .prepare(
      `insert into pan_summary (personUid, summary, keywords, updateTime) values (?, ?, ?, ?)
       on conflict(personUid) do update set
         summary = excluded.summary, keywords = excluded.keywords, updateTime = excluded.updateTime`,
    )
    .run(personUid, summary, keywords ?? '', timeStamp());
}

export function getPanSummary(personUid: string): PanSummaryRow | undefined {
  return getDb()
    .prepare<[string], PanSummaryRow>('select * from pan_summary where personUid = ?')
    .get(personUid);
}

export function searchPanSummaries(keyword: string): PanSummaryRow[] {
  // The keyword may stand anywhere in either text: 甲 becomes %甲%.
  const pattern = `%${keyword}%`;
  return getDb()
    .prepare<[string, string], PanSummaryRow>(
      `select * from pan_summary where summary like ? or keywords like ?
       order by updateTime desc limit 50`,
    )
    .all(pattern, pattern);
}

export const panRecordHandlers = {
  addMingpanTag: (personUid: string, tag: string, kind?: string, source?: string) =>
    addMingpanTag(personUid, tag, kind, source) ?? null,
  listMingpanTags,
  deleteMingpanTag,
  upsertPanSummary,
  getPanSummary: (personUid: string) => getPanSummary(personUid) ?? null,
  searchPanSummaries,
};
