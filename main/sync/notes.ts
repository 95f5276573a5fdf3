import { service } from '@vondrel/bridge';
import type {
  NoteRow,
  NoteSyncCounts,
  NoteSyncItem,
  NoteSyncPreflight,
  NoteSyncReply,
  NoteSyncResult,
} from '@vondrel/bridge';
import { isNoteSyncConsented } from '../agreed/consent';
import { listAllNotes } from '../db/dao/notes';
import { ensureNoteSyncIdentity, LAST_NOTE_SYNC } from '../db/dao/olderNotes';
import { listPersons } from '../db/dao/persons';
import { getSetting, setSetting } from '../db/dao/settings';
import { noteTimeMs } from '../db/noteTime';
import { ask } from '../online/ask';
import type { AskOptions } from '../online/ask';
import { apiHeaders, apiUrl } from '../online/cloudFetch';
import { readLocalUser } from '../online/localUser';
import { withPresentLogin } from '../online/presentLogin';
import { sameAccount, signedInAccount } from './account';
import { assertAccount } from './archiveAccount';
import { cloudPersonsOf } from './cloudPersons';
import type { CloudPerson } from './cloudPersons';
import { compare } from './differences';
import { applyNoteSyncMerged, toLocalNoteRow } from './mergeNotes';
import { noteOwners } from './noteOwners';
import { countHomelessNotes, prepareNotes, replaceNotesFromSync } from './noteRows';

const TIMEOUT_MS = 30_000;

export async function preflightNoteSync(): Promise<NoteSyncPreflight> {
  // Only a signed-in user can be asked for the consent, because it belongs to the account.
  signedInAccount();
  if (!isNoteSyncConsented()) return { needConsent: true, counts: countsOf({}), homeless: 0 };
  const checkSame = sameAccount();
  const { notes } = await notesToSync();
  const reply = await postNoteSync(notes, true);
  // The user decides by these counts, so they must belong to the present account.
  checkSame();
  return { needConsent: false, counts: countsOf(reply), homeless: countHomelessNotes() };
}

export async function runNoteSync(): Promise<NoteSyncResult> {
  if (!isNoteSyncConsented()) throw new Error('未开启批注云同步（需用户确认后才能上传/下载批注）');
  const checkSame = sameAccount();
  const { notes, cloud } = await notesToSync();
  const start = Date.now();
  const reply = await postNoteSync(notes, false);
  checkSame();
  const { merged = [] } = reply;
  const { rows, stats, emptied } = applyNoteSyncMerged(
    notes.map(toLocalNoteRow),
    merged,
    noteOwners(compare(cloud, listPersons())),
    Number(getSetting(LAST_NOTE_SYNC)) || undefined,
  );
  replaceNotesFromSync(rows, notes);
  const received = tellReceived(merged);
  // While the user has not decided, the old time stays, so that the next run asks again.
  if (emptied.length === 0) setSetting(LAST_NOTE_SYNC, String(start));
  await received;
  console.info(`[note-sync] 已合并：采纳 ${stats.adopted} 保留本地 ${stats.kept}`);
  return { counts: countsOf(reply), homeless: countHomelessNotes(), emptied };
}

/**
 * Tells the service which versions have arrived. Until it knows, it counts later edits of these
 * notes as made on both sides.
 */
async function tellReceived(merged: readonly NoteSyncItem[]): Promise<void> {
  const uids = new Set(merged.map(({ noteUid }) => noteUid));
  const present = listAllNotes().filter(({ noteUid }) => uids.has(noteUid ?? ''));
  if (present.length === 0) return;
  try {
    await postNoteSync(present, true);
  } catch (error) {
    console.warn('[note-sync] 批注已收到，但未能告知服务器：', error);
  }
}

/** Returns all notes, also the deleted ones: a deletion is synced like any other change. */
async function notesToSync(): Promise<{ notes: NoteRow[]; cloud: CloudPerson[] }> {
  const account = signedInAccount();
  assertAccount(account.uid);
  const cloud = cloudPersonsOf(await account.download());
  ensureNoteSyncIdentity();
  prepareNotes(noteOwners(compare(cloud, listPersons())));
  return { notes: listAllNotes(), cloud };
}

async function postNoteSync(notes: readonly NoteRow[], dryRun: boolean): Promise<NoteSyncReply> {
  const user = await readLocalUser();
  if (!user) throw new Error('未登录，请先登录');
  const control = new AbortController();
  const timer = setTimeout(() => control.abort(), TIMEOUT_MS);
  try {
    const init = {
      method: 'POST',
      body: JSON.stringify({ notes: buildNoteSyncItems(notes), dryRun }),
      signal: control.signal,
    };
    const options: AskOptions<NoteSyncReply> = {
      reply: service.sync.notes.reply,
      failed: '批注同步失败',
      log({ code, msg, data }) {
        const { uploaded, downloaded, overwritten, skipped } = Object(
          data,
        ) as Partial<NoteSyncCounts>;
        console.info(
          `[note-sync] ${dryRun ? 'preflight' : 'sync'} code= ${code} msg= ${msg} in= ${notes.length} ` +
            `up= ${uploaded} down= ${downloaded} over= ${overwritten} skip= ${skipped}`,
        );
      },
    };
    return await withPresentLogin(user.token, (token) =>
      ask(apiUrl(service.sync.notes), { ...init, headers: apiHeaders(token) }, options),
    );
  } finally {
    clearTimeout(timer);
  }
}

function buildNoteSyncItems(notes: readonly NoteRow[]): NoteSyncItem[] {
  return notes.map(toLocalNoteRow).map((note) => ({
    noteUid: note.noteUid,
    // All three are empty for a deleted note.
    chartKey: note.chartKey,
    chartName: note.personName,
    note: note.note,
    deleted: note.deleted === 1,
    noteTime: note.noteTime || noteTimeMs(note.updateTime),
  }));
}

function countsOf(reply: Partial<NoteSyncCounts>): NoteSyncCounts {
  const { uploaded = 0, downloaded = 0, overwritten = 0, skipped = 0 } = reply;
  return { uploaded, downloaded, overwritten, skipped };
}
