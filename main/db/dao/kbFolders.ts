/*
 * Stores the folders of the knowledge base and the pairs that put entries into them. An entry is
 * tied to a folder only by such a pair, so removing pairs never touches the entry itself.
 */
import type { KbFolderRow } from '@vondrel/bridge';
import { getDb } from '../connection';
import { timeStamp } from '../stamps';

export function listKbFolders(): KbFolderRow[] {
  return getDb()
    .prepare<[], KbFolderRow>('select * from kb_folder order by parentId, sortOrder, id')
    .all();
}

/**
 * A folder without a parent gets the parent 0. Every new folder has `sortOrder` 0, so new siblings
 * are listed by id, in the order of their creation.
 */
export function addKbFolder(name: string, parentId?: number | null): KbFolderRow {
  const db = getDb();
  const now = timeStamp();
  const { lastInsertRowid } = db
    .prepare(
      'insert into kb_folder (parentId, name, sortOrder, createTime, updateTime) values (?, ?, 0, ?, ?)',
    )
    .run(parentId ?? 0, name, now, now);
  return db
    .prepare<[number | bigint], KbFolderRow>('select * from kb_folder where id = ?')
    .get(lastInsertRowid)!;
}

export function renameKbFolder(id: number, name: string): void {
  getDb()
    .prepare('update kb_folder set name = ?, updateTime = ? where id = ?')
    .run(name, timeStamp(), id);
}

/** The entries stay. */
export function deleteKbFolder(id: number): void {
  // The pairs and the folder go in one transaction, so none is left pointing to a folder that is
  // gone.
  const db = getDb();
  db.transaction(() => {
    db.prepare('delete from kb_entry_folder where folderId = ?').run(id);
    db.prepare('delete from kb_folder where id = ?').run(id);
  })();
}

/** May be stored more than once; readers take the pairs as a set. */
export function assignEntryToFolder(entryId: string, folderId: number): void {
  getDb()
    .prepare('insert or ignore into kb_entry_folder (entryId, folderId) values (?, ?)')
    .run(entryId, folderId);
}

/**
 * Removes every row of the pair, so an entry that was assigned twice is out after one call.
 */
export function removeEntryFromFolder(entryId: string, folderId: number): void {
  getDb()
    .prepare('delete from kb_entry_folder where entryId = ? and folderId = ?')
    .run(entryId, folderId);
}
