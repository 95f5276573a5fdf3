import type { ArchiveSubject } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import type { TableName } from './columns';
import { getDb } from './connection';

interface Watched {
  subject: ArchiveSubject;
  /** These rows can be open in tabs, so the `uid` of a deleted one is reported. */
  hasTabs?: true;
  /** The columns that tabs show; when one changes, the row's `uid` is reported. */
  shown?: string[];
}

const BIRTH = 'name gender bornDate dateType monthType city longitude latitude'.split(' ');

/** Every table has to be here; undefined stands for one that no page shows. */
const TABLES: Record<TableName, Watched | undefined> = {
  person_info: { subject: 'persons', hasTabs: true, shown: BIRTH },
  person_stat: { subject: 'personStats' },
  person_group: { subject: 'groups' },
  mingpan_note: { subject: 'notes' },
  user_liuyao_info: { subject: 'cases', hasTabs: true, shown: ['category', 'feedback'] },
  user_qimen_info: {
    subject: 'cases',
    hasTabs: true,
    shown: ['title', 'question', 'category', 'askTime', 'chartJson'],
  },
  case_category: { subject: 'caseCategories' },
  star_miaowang_table: { subject: 'brightness' },
  chart_snapshot: { subject: 'snapshots' },
  kb_entry: { subject: 'knowledge' },
  kb_folder: { subject: 'knowledge' },
  kb_entry_folder: { subject: 'knowledge' },
  study_chat: { subject: 'chats' },
  study_chat_msg: { subject: 'chats' },
  custom_skill: { subject: 'customSkills' },
  settings: { subject: 'settings' },
  study_progress: undefined,
  study_note: undefined,
  study_wrong: undefined,
  mingpan_tag: undefined,
  pan_summary: undefined,
};

const WATCHED = Object.entries(TABLES).flatMap(([table, watched]) =>
  watched ? [{ table, ...watched }] : [],
);

/** Changes by one author: a window, or undefined for background work. */
export interface Changes {
  subjects: Set<ArchiveSubject>;
  uids: Set<string> | undefined;
  /** Old and new name of each renamed category; a deleted one has an empty new name. */
  categories: [from: string, to: string][];
}
type Listener = (changes: ReadonlyMap<object | undefined, Changes>) => void;

/** Changes within this time are reported together: opening a chart alone writes several times. */
const GATHERING_MS = 50;

let listener: Listener | undefined;
let author: object | undefined;
let pending = new Map<object | undefined, Changes>();
/** How often each subject has changed since the start. */
const counts = new Map<ArchiveSubject, number>();

export function onArchiveChange(listen: Listener): void {
  listener = listen;
}

/** Counts everything that `work` writes synchronously as a change by `who`. */
export function asAuthor<Answer>(who: object | undefined, work: () => Answer): Answer {
  author = who;
  try {
    return work();
  } finally {
    author = undefined;
  }
}

/** Triggers report every write, so no code that writes has to remember it. */
export function watchChanges(db: Database): void {
  db.function('report_change', (subject, uid) => {
    reportChange(subject as ArchiveSubject);
    if (typeof uid === 'string') changesOfAuthor().uids?.add(uid);
    return null;
  });
  // Unsaved boards have a category but no row, so they need its old and new name.
  db.function('report_category', (from, to) => {
    changesOfAuthor().categories.push([String(from), String(to)]);
    return null;
  });
  db.exec(`create temp trigger news_category_renamed after update of name on main.case_category
      when old.name is not new.name begin select report_category(old.name, new.name); end;
    create temp trigger news_category_gone after delete on main.case_category
      begin select report_category(old.name, ''); end`);
  for (const { table, subject, hasTabs, shown = [] } of WATCHED) {
    const isEdited = shown.map((column) => `old.${column} is not new.${column}`).join(' or ');
    const uids = {
      insert: 'null',
      update: isEdited ? `case when ${isEdited} then new.uid end` : 'null',
      delete: hasTabs ? 'old.uid' : 'null',
    };
    for (const [event, uid] of Object.entries(uids)) {
      db.exec(`create temp trigger news_${table}_${event} after ${event} on main.${table}
        begin select report_change('${subject}', ${uid}); end`);
    }
  }
}

/** Called directly only for what pages read like rows of the archive, but isn't stored there. */
export function reportChange(subject: ArchiveSubject): void {
  changesOfAuthor().subjects.add(subject);
  count(subject);
}

/** Called when another program has written into the archive: every row may differ. */
export function reportEverything(): void {
  const changes = changesOfAuthor();
  changes.uids = undefined;
  changes.categories = [];
  for (const { subject } of WATCHED) {
    changes.subjects.add(subject);
    count(subject);
  }
}

function count(subject: ArchiveSubject): void {
  counts.set(subject, (counts.get(subject) ?? 0) + 1);
}

/**
 * Two equal answers mean that nothing has changed in between. Pages can't rely on the reports for
 * this: they come a moment later, and may lack what another program has written into the file.
 */
function revisionOf(subject: ArchiveSubject): string {
  const ofOthers = getDb().pragma('data_version', { simple: true }) as number;
  return `${counts.get(subject) ?? 0}.${ofOthers}`;
}

export const changeHandlers = { revisionOf };

function changesOfAuthor(): Changes {
  if (pending.size === 0) setTimeout(tell, GATHERING_MS).unref();
  const known = pending.get(author);
  if (known) return known;
  const changes: Changes = { subjects: new Set(), uids: new Set(), categories: [] };
  pending.set(author, changes);
  return changes;
}

function tell(): void {
  const told = pending;
  pending = new Map();
  listener?.(told);
}
