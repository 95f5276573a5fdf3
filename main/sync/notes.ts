import { service } from '@vondrel/bridge';
import type {
  NoteRow,
  NoteSyncCounts,
  NoteSyncItem,
  NoteSyncPreflight,
  NoteSyncReply,
} from '@vondrel/bridge';
import {
  chartKeyPersonMap,
  ensureNoteSyncIdentity,
  listAllNotes,
  personChartKeys,
  replaceNotesFromSync,
} from '../db/dao/noteSync';
import { getSetting, setSetting } from '../db/dao/settings';
import { apiHeaders, apiUrl, cloudFetch } from '../online/cloudFetch';
import { dataOf, envelopeOf } from '../online/envelope';
import { readLocalUser } from '../online/localUser';
import { applyNoteSyncMerged, toLocalNoteRow } from './mergeNotes';
import { noteTimeMs } from './noteTime';

const NOTE_SYNC_CONSENT_KEY = 'note.sync.consent';
const TIMEOUT_MS = 30_000;

/** Notes are private: without the user's word none leaves this computer. */
export const isNoteSyncConsented = () => getSetting(NOTE_SYNC_CONSENT_KEY) === '1';

export const setNoteSyncConsent = (granted: boolean): void =>
  setSetting(NOTE_SYNC_CONSENT_KEY, granted ? '1' : '0');

export async function preflightNoteSync(): Promise<NoteSyncPreflight> {
  if (!isNoteSyncConsented()) return { needConsent: true, counts: countsOf({}) };
  const reply = await postNoteSync(notesToSync(), true);
  return { needConsent: false, counts: countsOf(reply) };
}

export async function runNoteSync(): Promise<NoteSyncCounts> {
  if (!isNoteSyncConsented()) throw new Error('未开启批注云同步（需用户确认后才能上传/下载批注）');
  const notes = notesToSync();
  const reply = await postNoteSync(notes, false);
  const merged = Array.isArray(reply.merged) ? reply.merged : [];
  const keys = personChartKeys();
  const { rows, stats } = applyNoteSyncMerged(
    notes.map(toLocalNoteRow),
    merged,
    chartKeyPersonMap(keys),
    keys,
  );
  replaceNotesFromSync(rows, notes);
  console.info(`[note-sync] 已合并：采纳 ${stats.adopted} 保留本地 ${stats.kept}`);
  return countsOf(reply);
}

/** Every note, the deleted ones included: a deletion travels like any other change. */
function notesToSync(): NoteRow[] {
  ensureNoteSyncIdentity();
  return listAllNotes();
}

async function postNoteSync(notes: readonly NoteRow[], dryRun: boolean): Promise<NoteSyncReply> {
  const user = await readLocalUser();
  if (!user) throw new Error('未登录，请先登录');
  const control = new AbortController();
  const timer = setTimeout(() => control.abort(), TIMEOUT_MS);
  try {
    const reply = await cloudFetch(apiUrl(service.sync.notes), {
      method: 'POST',
      headers: apiHeaders(user.token),
      body: JSON.stringify({ notes: buildNoteSyncItems(notes), dryRun }),
      signal: control.signal,
    });
    const envelope = await envelopeOf<NoteSyncReply>(reply);
    const { code, msg, data } = envelope;
    const { uploaded, downloaded, overwritten, skipped } = data ?? {};
    console.info(
      `[note-sync] ${dryRun ? 'preflight' : 'sync'} code= ${code} msg= ${msg} in= ${notes.length} ` +
        `up= ${uploaded} down= ${downloaded} over= ${overwritten} skip= ${skipped}`,
    );
    return dataOf(envelope, '批注同步失败') ?? {};
  } finally {
    clearTimeout(timer);
  }
}

function buildNoteSyncItems(notes: readonly NoteRow[]): NoteSyncItem[] {
  return notes.map(toLocalNoteRow).map((note) => ({
    noteUid: note.noteUid,
    chartKey: note.chartKey,
    chartName: note.personName,
    note: note.note,
    deleted: note.deleted === 1,
    noteTime: note.noteTime || noteTimeMs(note.updateTime),
  }));
}

function countsOf(reply: NoteSyncReply): NoteSyncCounts {
  const count = (value: unknown) => Number(value) || 0;
  return {
    uploaded: count(reply.uploaded),
    downloaded: count(reply.downloaded),
    overwritten: count(reply.overwritten),
    skipped: count(reply.skipped),
  };
}
