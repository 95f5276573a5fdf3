import type { BookChapter, RawPackEntry } from '@vondrel/bridge';

export const titleOf = ({ section, title }: RawPackEntry): string => section ?? title ?? '';

export function renderEntry(entry: RawPackEntry): string {
  const heading = `【${titleOf(entry) || '词条'}】`;
  return [heading, entry.originalText, entry.vernacularText].filter(Boolean).join('\n');
}

export const renderEntries = (entries: readonly RawPackEntry[]): string =>
  entries.map(renderEntry).join('\n\n');

/** Headings and running text, without notes and pictures. */
export function renderChapters(chapters: readonly BookChapter[]): string {
  const pieces = chapters.flatMap(({ title, sections }) => [
    `【${title || '正文'}】`,
    ...(sections ?? [])
      .flatMap(({ paras }) => paras ?? [])
      .filter(({ kind, text }) => kind === 'text' && text)
      .map(({ text }) => text),
  ]);
  return pieces.join('\n');
}

/** Cuts a long text and appends a notice, which isn't counted in `maxChars`. */
export function clip(text: string, maxChars: number): string {
  if (text.length <= maxChars) return text;
  return `${text.slice(0, maxChars)}\n…（内容过长，已按 ${maxChars} 字截断）`;
}
