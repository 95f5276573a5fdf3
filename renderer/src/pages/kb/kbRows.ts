import type { KbEntryBrief, KbEntryInput, KbEntryRow } from '@vondrel/bridge';
import type { PackEntry } from './packEntry';
import { hasDraft, typedTitle } from './rowDrafts';

/** The id of the stored copy of a pack's entry. The copy stays when the pack is deleted. */
const entryIdOf = (packId: string, { key }: PackEntry) => `off:${packId}:${key}`;

export function favouriteOf(packId: string, entry: PackEntry): KbEntryInput {
  const { key, bookTitle, section, originalText, vernacularText } = entry;
  const book = section ? `${bookTitle} · ${section}` : bookTitle;
  return {
    id: entryIdOf(packId, entry),
    level: 'official',
    source: packId,
    refId: key,
    section,
    title: bookTitle ? book : section || key,
    body: vernacularText || originalText,
    starNames: entry.starNames.join(','),
    palaceNames: entry.palaceNames.join(','),
    patternNames: entry.patternNames.join(','),
    sihua: entry.sihua.join(','),
    tags: entry.tags.join(','),
  };
}

export function newNote(): KbEntryInput {
  const random = Math.floor(Math.random() * 36 ** 6);
  const id = `note_${Date.now().toString(36)}_${random.toString(36).padStart(6, '0')}`;
  return { id, level: 'self', source: 'self', section: '', title: '', body: '', tags: '' };
}

/** True for the user's own notes, false for copies of entries. */
export const isOwnNote = ({ level }: Pick<KbEntryRow, 'level'>) => level === 'self';

export const titleOf = (row: KbEntryBrief | KbEntryRow): string =>
  isOwnNote(row)
    ? (typedTitle(row.id) ?? row.title)?.trim() || '未命名笔记'
    : row.title || row.section || '';

/** The number behind the heading of a list; empty until the list is read. */
export const countText = (rows: readonly unknown[] | undefined): string =>
  rows ? `（${rows.length}）` : '';

/** The question before a row is deleted. It mentions a remark that would be lost. */
export function removalQuestion(row: KbEntryRow): string {
  const title = titleOf(row);
  if (isOwnNote(row)) return `删除笔记「${title}」？`;
  if (row.note?.trim() || hasDraft(row)) return `删除词条「${title}」及其备注？（从我的收藏移出）`;
  return `移出「${title}」？\n（从我的收藏删除）`;
}

/** Names for the places where users write notes. */
const OWN_SOURCES: Record<string, string> = {
  self: '',
  studynote: '盘面研习',
  studysel: '研习对话',
  booksel: '阅读摘录',
};

/** Where a row comes from, as shown to the user. */
export function sourceOf({ source }: KbEntryRow, nameOf: (packId: string) => string): string {
  return source ? (OWN_SOURCES[source] ?? nameOf(source)) : '';
}
