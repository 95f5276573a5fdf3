import { service } from '@vondrel/bridge';
import type {
  NoteRow,
  NoteSyncCounts,
  NoteSyncItem,
  NoteSyncPreflight,
  NoteSyncReply,
  NoteSyncResult,
  OutdatedNotes,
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
import {
  assertAccount,
  hasSyncedNotes,
  isBehind,
  noteSyncTime,
  separateArchive,
} from './archiveAccount';
import { cloudPersonsOf } from './cloudPersons';
import type { CloudPerson } from './cloudPersons';
import { compareNotes } from './compareNotes';
import type { NoteComparison } from './compareNotes';
import { compare } from './differences';
import { applyNoteSyncMerged, toLocalNoteRow } from './mergeNotes';
import { noteOwners } from './noteOwners';
import type { NoteOwners } from './noteOwners';
import {
  countHomelessNotes,
  markSent,
  prepareNotes,
  replaceNotesFromSync,
  separateNotes,
} from './noteRows';

const TIMEOUT_MS = 30_000;

export async function preflightNoteSync(): Promise<NoteSyncPreflight> {
  // Only a signed-in user can be asked for the consent, because it belongs to the account.
  signedInAccount();
  if (!isNoteSyncConsented())
    return { needConsent: true, counts: countsOf({}), homeless: 0, outdated: [] };
  const { notes, outdated } = await notesToSync();
  const counts = countsOf(await postNoteSync(buildNoteSyncItems(notes), true));
  return { needConsent: false, counts, homeless: countHomelessNotes(), outdated };
}

export async function runNoteSync(): Promise<NoteSyncResult> {
  if (!isNoteSyncConsented()) throw new Error('未开启批注云同步（需用户确认后才能上传/下载批注）');
  const { notes, cloud, outdated } = await notesToSync();
  if (outdated.length > 0) throw new Error('这个档案库比上次同步时旧，请重新同步');
  const start = Date.now();
  // Both now, because the account may change although its answer gets lost.
  markSent(notes);
  noteSyncTime();
  const reply = await postNoteSync(buildNoteSyncItems(notes), false);
  const { merged = [] } = reply;
  const counts = countsOf(reply);
  // Another computer may have sent its version since the comparison.
  const tied = counts.overwritten > 0 ? compareNotes(notes, liveByUid(merged)).tied : [];
  separateNotes(tied.map(({ noteUid }) => noteUid!));
  const { rows, stats, emptied } = applyNoteSyncMerged(
    notes.filter((note) => !tied.includes(note)).map(toLocalNoteRow),
    merged,
    noteOwners(compare(cloud, listPersons())),
    Number(getSetting(LAST_NOTE_SYNC)) || undefined,
  );
  replaceNotesFromSync(rows, notes);
  // While the user has not decided, the old time stays, so that the next run asks again.
  if (emptied.length === 0) setSetting(LAST_NOTE_SYNC, String(start));
  console.info(`[note-sync] 已合并：采纳 ${stats.adopted} 保留本地 ${stats.kept}`);
  return { counts, homeless: countHomelessNotes(), emptied };
}

interface NotesToSync {
  /** Also the deleted ones: a deletion is synced like any other change. */
  notes: NoteRow[];
  cloud: CloudPerson[];
  /** The user has to decide about these first. */
  outdated: OutdatedNotes[];
}

async function notesToSync(): Promise<NotesToSync> {
  const account = signedInAccount();
  assertAccount(account.uid);
  const cloud = cloudPersonsOf(await account.download());
  ensureNoteSyncIdentity();
  const owners = noteOwners(compare(cloud, listPersons()));
  prepareNotes(owners);
  const stored = listAllNotes();
  // Whoever sends no notes gets all that the account has.
  const { merged = [] } = await postNoteSync([], false);
  const there = liveByUid(merged);
  const notes = stored.flatMap((note) => {
    const other = there.get(note.noteUid!);
    const chartKey = note.chartKey || other?.chartKey || '';
    // Before 1.0.0, deleted notes lost their chart key, and the service may refuse these.
    return note.deleted && !chartKey && !other ? [] : [{ ...note, chartKey }];
  });
  const found = compareNotes(notes, there);
  const renamed = new Map([
    ...separateNotes(found.tied.map(({ noteUid }) => noteUid!)),
    ...(await separateMisjudged(found, account.uid)),
  ]);
  if (found.outdated.length === 0 && isBehind()) separateArchive();
  return {
    notes: notes.map((note) => ({ ...note, noteUid: renamed.get(note.noteUid!) ?? note.noteUid })),
    cloud,
    outdated: isBehind() ? byPerson(found.outdated, owners) : [],
  };
}

/**
 * The service judges by what this login has sent whether a note was changed on both sides, and a
 * login doesn't go back when the user puts back a backup. If the service would replace a text without
 * counting it, or delete a note as soon as it gets it, these notes become new ones. Returns their new
 * ids by the former ones.
 */
async function separateMisjudged(
  { replaced, clashing, missing }: NoteComparison,
  uid: string,
): Promise<Map<string, string>> {
  const doubtful = [...clashing, ...missing];
  if (replaced.length + doubtful.length === 0) return new Map();
  // What was replaced is sent back, so that the service knows that this archive has had it.
  const items = [...replaced, ...buildNoteSyncItems(doubtful)];
  const { uploaded, overwritten } = countsOf(await postNoteSync(items, true));
  const isRight = overwritten >= clashing.length && uploaded + overwritten === doubtful.length;
  // At the first sync there is nothing to misjudge. The file may be a copy from another computer, whose
  // deleted notes would come back.
  return isRight || !hasSyncedNotes(uid)
    ? new Map()
    : separateNotes(doubtful.map(({ noteUid }) => noteUid!));
}

const liveByUid = (notes: readonly NoteSyncItem[]) =>
  new Map(notes.filter(({ deleted }) => !deleted).map((note) => [note.noteUid, note]));

function byPerson(notes: readonly NoteRow[], { persons }: NoteOwners): OutdatedNotes[] {
  const found = new Map<string, OutdatedNotes>();
  for (const { personUid, syncName, noteUid } of notes) {
    const uid = personUid ?? '';
    const name = persons.get(uid)?.name || syncName || '案例';
    const one = found.get(uid) ?? { name, notes: [] };
    one.notes.push(noteUid!);
    found.set(uid, one);
  }
  return [...found.values()];
}

async function postNoteSync(
  notes: readonly NoteSyncItem[],
  dryRun: boolean,
): Promise<NoteSyncReply> {
  const checkSame = sameAccount();
  const user = await readLocalUser();
  if (!user) throw new Error('未登录，请先登录');
  const control = new AbortController();
  const timer = setTimeout(() => control.abort(), TIMEOUT_MS);
  try {
    const init = {
      method: 'POST',
      body: JSON.stringify({ notes, dryRun }),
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
    const reply = await withPresentLogin(user.token, (token) =>
      ask(apiUrl(service.sync.notes), { ...init, headers: apiHeaders(token) }, options),
    );
    checkSame();
    return reply;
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

function countsOf(reply: Partial<NoteSyncCounts>): NoteSyncCounts {
  const { uploaded = 0, downloaded = 0, overwritten = 0, skipped = 0 } = reply;
  return { uploaded, downloaded, overwritten, skipped };
}
