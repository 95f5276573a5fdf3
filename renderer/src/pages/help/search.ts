import { textFinder } from '@vondrel/bridge/chinese';
import { HELP_DOC } from './doc';
import type { HelpChapter, HelpSection, ManualBlock } from './doc/types';

/** The chapters with only the sections that contain the query; null for an empty query. */
export function searchHelp(query: string): HelpChapter[] | null {
  const wanted = query.trim();
  if (!wanted) return null;
  const holds = textFinder(wanted);
  return HELP_DOC.flatMap((chapter) => {
    const [first, ...rest] = chapter.sections.filter((section) => holds(sectionText(section)));
    return first ? [{ ...chapter, sections: [first, ...rest] }] : [];
  });
}

/** The text as it is shown, without the marks of bold words and code. */
const sectionText = ({ title, blocks }: HelpSection): string =>
  [title, ...blocks.flatMap(textsOf)].join(' ').replaceAll(/\*\*|`/g, '');

export function textsOf(block: ManualBlock): readonly string[] {
  if ('t' in block) return [block.t];
  if ('items' in block) return block.items;
  return 'rows' in block ? block.rows.flat() : [];
}

export const countSections = (chapters: readonly HelpChapter[] = HELP_DOC): number =>
  chapters.reduce((sum, { sections }) => sum + sections.length, 0);
