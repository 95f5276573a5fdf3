const REPLACED: readonly (readonly [pattern: RegExp, by: string])[] = [
  [/```[\s\S]*?```/g, ' '],
  [/`([^`\n]+)`/g, '$1'],
  [/\*\*([^*\n]+)\*\*/g, '$1'],
  [/__([^_\n]+)__/g, '$1'],
  [/(^|[^*])\*([^*\n]+)\*(?!\*)/g, '$1$2'],
  [/~~([^~\n]+)~~/g, '$1'],
  // Images and links.
  [/!\[([^\]\n]*)\]\([^)\n]*\)/g, '$1'],
  [/\[([^\]\n]+)\]\([^)\n]*\)/g, '$1'],
  // Headings, quotes, bullets, numbers, task boxes and rules.
  [/^[ \t]{0,3}#{1,6}[ \t]*/gm, ''],
  [/^ {0,3}> ?/gm, ''],
  [/^ {0,3}[-+*][ \t]+/gm, ''],
  [/^ {0,3}\d+[.)、][ \t]+/gm, ''],
  [/^\[[ xX]\] ?/gm, ''],
  [/^ {0,3}(?:-{3,}|\*{3,}|_{3,})[ \t]*$/gm, ''],
  [/[ \t]*\r?\n[ \t]*/g, ' '],
  [/\s{2,}/g, ' '],
];

/** Converts Markdown to plain text in one line. */
export const plainMd = (markdown = ''): string =>
  REPLACED.reduce((text, [pattern, by]) => text.replace(pattern, by), markdown).trim();
