import { existsSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import type { InstalledPack, PackBook, RawPackEntry } from '@vondrel/bridge';
import { kbDir, readInstalled } from './installed';

interface PackRecord {
  name?: string;
  entries?: RawPackEntry[];
  book?: PackBook;
}

/** What a pack file holds; older ones are nothing but their entries. */
export type PackContent = RawPackEntry[] | PackRecord;

export function assertSafeFileName(fileName: string): void {
  const isPlain = fileName !== '' && !/[\\/]/.test(fileName) && basename(fileName) === fileName;
  if (!isPlain || fileName.includes('..')) throw new Error(`非法包文件名: ${fileName}`);
}

/** Null when the file is missing or spoiled. */
export function readPackJson({ id, fileName }: InstalledPack): PackContent | null {
  assertSafeFileName(fileName);
  const file = join(kbDir(), id, fileName);
  if (!existsSync(file)) return null;
  try {
    return JSON.parse(readFileSync(file, 'utf8')) as PackContent;
  } catch (error) {
    console.error(`[kbpack] 内容包无法读取 ${id}`, error);
    return null;
  }
}

/** Never fails: a pack that cannot be read has no content. */
function contentOf(packId: string): PackContent | null {
  const installed = readInstalled();
  const record = Object.hasOwn(installed, packId) ? installed[packId] : undefined;
  if (!record) return null;
  try {
    return readPackJson(record);
  } catch (error) {
    console.error(`[kbpack] 内容包无法读取 ${packId}`, error);
    return null;
  }
}

export function getPackEntries(packId: string): RawPackEntry[] {
  const content = contentOf(packId);
  if (Array.isArray(content)) return content;
  return Array.isArray(content?.entries) ? content.entries : [];
}

export function getPackBook(packId: string): PackBook | null {
  const content = contentOf(packId);
  if (!content || Array.isArray(content)) return null;
  return Array.isArray(content.book?.chapters) ? content.book : null;
}
