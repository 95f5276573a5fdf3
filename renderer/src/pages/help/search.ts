import { inSimplified } from '../../lib/chinese/search';
import { HELP_DOC } from './doc';
import type { HelpChapter, HelpSection, ManualBlock } from './doc/types';

/** The query in the form that is searched: in simplified characters, like the manual. */
export const needleOf = (query: string): string => inSimplified(query.trim().toLowerCase());

/** The chapters with only the sections that contain the query; null for an empty query. */
export function searchHelp(query: string): HelpChapter[] | null {
  const needle = needleOf(query);
  if (!needle) return null;
  return HELP_DOC.flatMap((chapter) => {
    const [first, ...rest] = chapter.sections.filter((section) => holds(section, needle));
    return first ? [{ ...chapter, sections: [first, ...rest] }] : [];
  });
}

function holds(section: HelpSection, needle: string): boolean {
  const text = sectionText(section).toLowerCase();
  // A phrase can begin before bold words and end within them, so this also searches without markup.
  return text.includes(needle) || text.replaceAll(/\*\*|`/g, '').includes(needle);
}

const sectionText = ({ title, blocks }: HelpSection): string =>
  [title, ...blocks.flatMap(textsOf)].join(' ');

export function textsOf(block: ManualBlock): readonly string[] {
  if ('t' in block) return [block.t];
  if ('items' in block) return block.items;
  return 'rows' in block ? block.rows.flat() : [];
}

export const countSections = (chapters: readonly HelpChapter[] = HELP_DOC): number =>
  chapters.reduce((sum, { sections }) => sum + sections.length, 0);
