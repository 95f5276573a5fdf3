/*
 * Reads and writes the rows of kb_entry, the tree in kb_folder, and kb_entry_folder, which links
 * the two. An entry can be in several folders or none, because the links live in a table of their
 * own. Both entry lists assemble conditions with their bound values and pass them to one shared
 * query that returns brief rows instead of full ones. Writes that touch two tables run in a
 * transaction, so entries, folders and links change together. The handler object at the end
 * exposes these functions under the names that the 'kb' channel type asks for.
 */
import type {
  KbEntryBrief,
  KbEntryInput,
  KbEntryQuery,
  KbEntryRow,
  KbFolderRow,
} from '@vondrel/bridge';
import type { HandlersOf } from '../../lib/handlersOf';
import { into } from '../columns';
import { changedRow } from '../changedRow';
import { getDb } from '../connection';
import { findNamed } from '../findNamed';
import { manyRows } from '../manyRows';
import { timeStamp } from '../stamps';
import { panRecordHandlers } from './panRecords';

/**
 * This list drives the insert, the update on conflict and the defaults in withTexts, so a name
 * added here must also be a column of kb_entry.
 */
const TEXT_COLUMNS = [
  'source',
  'refId',
  'section',
  'title',
  'body',
  'note',
  'starNames',
  'palaceNames',
  'patternNames',
  'sihua',
  'tags',
  'fateUid',
  'fromAiRecord',
  'generated',
] as const;

const COLUMNS = ['id', 'level', ...TEXT_COLUMNS, 'createTime', 'updateTime'] as const;
const INSERT = into('kb_entry', COLUMNS);
/** How much of a text a list shows. */
const EXCERPT = 40;
/**
 * A subquery, unlike a join, yields an entry once even if its pair with the folder is stored
 * twice. It takes one bound value.
 */
const IN_FOLDER = 'id in (select entryId from kb_entry_folder where folderId = ?)';

/** A field without a value keeps its stored value. */
export function saveKbEntry(input: KbEntryInput): KbEntryRow {
  const now = timeStamp();
  // Must be read before the write, since it supplies the values that the input leaves out.
  const stored = getKbEntry(input.id);
  const entry: KbEntryRow = {
    ...withTexts(input, stored),
    id: input.id,
    level: input.level ?? stored?.level ?? 'personal',
    createTime: stored?.createTime ?? now,
    updateTime: now,
  };
  // The id is the conflict key and createTime belongs to the first save. The other columns can be
  // overwritten without loss because the entry already carries the stored values: saving only a
  // title writes the old body back.
  const replaced = COLUMNS.filter((column) => column !== 'id' && column !== 'createTime');
  getDb()
    .prepare(
      `insert ${INSERT} on conflict(id) do update set
         ${replaced.map((column) => `${column} = excluded.${column}`).join(', ')}`,
    )
    .run(entry);
  return getKbEntry(input.id)!;
}

/** Returns false if an entry has this id already; that entry stays unchanged. */
export function addKbEntryIfAbsent(
  entry: KbEntryInput & Pick<KbEntryRow, 'level' | 'createTime' | 'updateTime'>,
): boolean {
  // The caller supplies level and both times here, whereas saveKbEntry stamps the time itself. An
  // ignored insert reports 0 changes.
  const { changes } = getDb()
    .prepare(`insert or ignore ${INSERT}`)
    .run({ ...withTexts(entry), ...entry });
  return changes > 0;
}

/**
 * Takes the input first, then the stored value, then ''. Only null and undefined fall through, so
 * passing '' clears a field.
 */
function withTexts(input: KbEntryInput, stored?: KbEntryRow) {
  return Object.fromEntries(
    TEXT_COLUMNS.map((column) => [column, input[column] ?? stored?.[column] ?? '']),
  ) as Record<(typeof TEXT_COLUMNS)[number], string>;
}

export function getKbEntry(id: string): KbEntryRow | undefined {
  return getDb().prepare<[string], KbEntryRow>('select * from kb_entry where id = ?').get(id);
}

export function listKbEntries(query?: KbEntryQuery | null): KbEntryBrief[] {
  const { source, fateUid, keyword, folderId } = query ?? {};
  // Each condition is pushed together with its values, as the placeholders are bound by position.
  // A filter that is empty, null or 0 is left out.
  const conditions: string[] = [];
  const values: (string | number)[] = [];
  if (source) {
    conditions.push('source = ?');
    values.push(source);
  }
  if (fateUid) {
    conditions.push('fateUid = ?');
    values.push(fateUid);
  }
  if (keyword) {
    conditions.push('(title like ? or tags like ? or section like ? or body like ?)');
    // One value for each of the four columns: the keyword 'ab' binds '%ab%' four times.
    values.push(...Array.from({ length: 4 }, () => `%${keyword}%`));
  }
  if (folderId) {
    conditions.push(IN_FOLDER);
    values.push(folderId);
  }
  return newest(conditions, values);
}

/** The user's own notes, and collected entries to which the user has added a remark. */
export function listKbNotes(folderId?: number | null): KbEntryBrief[] {
  // The trimmed characters are tab, line feed, carriage return, space and the ideographic space,
  // so a remark of mere blanks doesn't count. The outer parentheses keep the "or" together when
  // the folder condition is joined with "and".
  const personal = "(level = 'self' or trim(note, char(9, 10, 13, 32, 12288)) <> '')";
  return folderId ? newest([personal, IN_FOLDER], [folderId]) : newest([personal], []);
}

/**
 * The excerpt comes from the body of a 'self' entry and from the remark of any other. An entry in
 * folders 3 and 7 shows 3; one without a folder shows null.
 */
const BRIEF = `id, source, level, section, title, tags, fateUid,
  substr(case level when 'self' then body else note end, 1, ${EXCERPT}) as excerpt,
  (select min(folderId) from kb_entry_folder where entryId = id) as folderId`;

/**
 * The values must follow the order of the placeholders in the conditions. Entries with the same
 * updateTime are ordered by rowid, the higher one first.
 */
function newest(conditions: string[], values: (string | number)[]): KbEntryBrief[] {
  const where = conditions.length > 0 ? `where ${conditions.join(' and ')}` : '';
  // The plus sign keeps SQLite from using the index on the time. By that index it would go through
  // all entries to find the few in a folder.
  const listed = getDb().prepare<unknown[], KbEntryBrief>(
    `select ${BRIEF} from kb_entry ${where} order by +updateTime desc, rowid desc`,
  );
  return manyRows(listed, ...values);
}

export function deleteKbEntry(id: string): void {
  const db = getDb();
  db.transaction(() => {
    db.prepare('delete from kb_entry where id = ?').run(id);
    db.prepare('delete from kb_entry_folder where entryId = ?').run(id);
  })();
}

/**
 * Siblings come out next to each other. New folders get sortOrder 0, so among equals the id
 * decides.
 */
export function listKbFolders(): KbFolderRow[] {
  return getDb()
    .prepare<[], KbFolderRow>('select * from kb_folder order by parentId, sortOrder, id')
    .all();
}

/** Users could not tell two folders of the same name apart. */
function refuseTaken(name: string, isBeside: (folder: KbFolderRow) => boolean): void {
  // Only the folders that the callback selects are compared, so a name may occur again under
  // another parent.
  if (findNamed(listKbFolders().filter(isBeside), name, (folder) => folder.name))
    throw new Error(`目录「${name}」已存在`);
}

/**
 * A missing parent is stored as 0, the top level, and the check for taken names uses the same
 * value.
 */
export function addKbFolder(name: string, parentId?: number | null): KbFolderRow {
  refuseTaken(name, (folder) => folder.parentId === (parentId ?? 0));
  const now = timeStamp();
  return changedRow<KbFolderRow>(
    `insert into kb_folder (parentId, name, sortOrder, createTime, updateTime)
     values (?, ?, 0, ?, ?) returning *`,
    parentId ?? 0,
    name,
    now,
    now,
  )!;
}

/**
 * Saving the name unchanged returns early and leaves updateTime alone. The folder itself is
 * excluded from the check, so it can't block its own renaming.
 */
function renameKbFolder(id: number, name: string): void {
  const own = listKbFolders().find((folder) => folder.id === id);
  if (own?.name === name) return;
  refuseTaken(name, (folder) => folder.id !== id && folder.parentId === own?.parentId);
  getDb()
    .prepare('update kb_folder set name = ?, updateTime = ? where id = ?')
    .run(name, timeStamp(), id);
}

/** Keeps the entries that are in the folder. */
export function deleteKbFolder(id: number): void {
  const db = getDb();
  db.transaction(() => {
    db.prepare('delete from kb_entry_folder where folderId = ?').run(id);
    db.prepare('delete from kb_folder where id = ?').run(id);
  })();
}

/** The same pair may be stored more than once; queries treat the pairs as a set. */
export function assignEntryToFolder(entryId: string, folderId: number): void {
  getDb()
    .prepare('insert or ignore into kb_entry_folder (entryId, folderId) values (?, ?)')
    .run(entryId, folderId);
}

/**
 * Deletes every stored copy of the pair; links to other folders stay.
 */
export function removeEntryFromFolder(entryId: string, folderId: number): void {
  getDb()
    .prepare('delete from kb_entry_folder where entryId = ? and folderId = ?')
    .run(entryId, folderId);
}

/**
 * Removes the entry from all its folders, not just one, and null leaves it in none. If the new
 * link can't be written, the transaction restores the old ones.
 */
export function moveEntryToFolder(entryId: string, folderId: number | null): void {
  const db = getDb();
  db.transaction(() => {
    db.prepare('delete from kb_entry_folder where entryId = ?').run(entryId);
    if (folderId) assignEntryToFolder(entryId, folderId);
  })();
}

export const kbHandlers: HandlersOf<'kb'> = {
  saveEntry: saveKbEntry,
  // A missing entry reaches the caller as null instead of undefined.
  getEntry: (id) => getKbEntry(id) ?? null,
  listEntries: listKbEntries,
  listNotes: listKbNotes,
  deleteEntry: deleteKbEntry,
  listFolders: listKbFolders,
  addFolder: addKbFolder,
  renameFolder: renameKbFolder,
  deleteFolder: deleteKbFolder,
  assignEntryToFolder,
  removeEntryFromFolder,
  moveToFolder: moveEntryToFolder,
  ...panRecordHandlers,
};
