/*
 * Reads the content file of an installed pack and takes its entries or its book from it. Both
 * getters go through `contentOf`, which looks up the record and parses the file anew on each call.
 * A pack without readable content gives null there, which becomes an empty list or no book.
 */
import { existsSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import type { InstalledPack, PackBook, RawPackEntry } from '@vondrel/bridge';
import { installedPack, kbPackDir } from './installed';

interface PackRecord {
  name?: string;
  entries?: RawPackEntry[];
  book?: PackBook;
}

/** The content of a pack file; older files have only the list of entries. */
export type PackContent = RawPackEntry[] | PackRecord;

/**
 * Both kinds of slash are refused on every platform, and so is `..` anywhere in the name, even in
 * `a..b`.
 */
export function assertSafeFileName(fileName: string): void {
  const isPlain = fileName !== '' && !/[\\/]/.test(fileName) && basename(fileName) === fileName;
  if (!isPlain || fileName.includes('..')) throw new Error(`非法包文件名: ${fileName}`);
}

/**
 * Throws for an unsuitable name before a path is built from it.
 */
export function packFile({ id, fileName }: Pick<InstalledPack, 'id' | 'fileName'>): string {
  assertSafeFileName(fileName);
  return join(kbPackDir(id), fileName);
}

/** Null if the file is missing or damaged. */
function readPackJson(record: InstalledPack): PackContent | null {
  const file = packFile(record);
  if (!existsSync(file)) return null;
  try {
    return JSON.parse(readFileSync(file, 'utf8')) as PackContent;
  } catch (error) {
    console.error(`[kbpack] 内容包无法读取 ${record.id}`, error);
    return null;
  }
}

/** Null for a pack that isn't installed or can't be read; never throws. */
function contentOf(packId: string): PackContent | null {
  const record = installedPack(packId);
  if (!record) return null;
  try {
    return readPackJson(record);
  } catch (error) {
    console.error(`[kbpack] 内容包无法读取 ${packId}`, error);
    return null;
  }
}

/**
 * Null, or a record whose `entries` isn't a list, gives an empty list.
 */
export function entriesOf(content: PackContent | null): RawPackEntry[] {
  if (Array.isArray(content)) return content;
  return Array.isArray(content?.entries) ? content.entries : [];
}

/**
 * A book counts only if its chapters are a list, so callers can go through them without a check.
 */
export function bookOf(content: PackContent | null): PackBook | null {
  if (!content || Array.isArray(content)) return null;
  return Array.isArray(content.book?.chapters) ? content.book : null;
}

export const getPackEntries = (packId: string): RawPackEntry[] => entriesOf(contentOf(packId));

export const getPackBook = (packId: string): PackBook | null => bookOf(contentOf(packId));
