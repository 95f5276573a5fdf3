/*
 * Guards the manual against drifting from the program: its size, its ids, and the names it quotes
 * from the screen.
 */
import { expect, test } from 'vitest';
import { STUDY_GUIDE } from '../../../dock/help/studyGuide';
import { countSections, textsOf } from '../search';
import { HELP_DOC } from '.';

const sections = HELP_DOC.flatMap((chapter) => chapter.sections);

test('the manual has all its chapters and sections, with unique ids', () => {
  // Fixed numbers, to be updated whenever a chapter or section is added or removed.
  expect([HELP_DOC.length, countSections()]).toEqual([12, 55]);
  const ids = [...HELP_DOC, ...sections].map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
  const withPath = sections.filter(({ blocks }) => blocks.some(({ k }) => k === 'dataPath'));
  expect(withPath.map(({ id }) => id)).toEqual(['notes-data']);
});

/**
 * Loads the page sources as plain text. The manual and the guide are left out, since a quoted name
 * would otherwise prove itself.
 */
const sources = import.meta.glob<string>(
  ['../../../**/*.{ts,tsx}', '!../../../**/*.test.*', '!./*', '!../../../dock/help/guide/*'],
  { query: '?raw', import: 'default', eager: true },
);

/** All texts in the code of the pages. Some are followed by a value: 总结规律共性（${count}）. */
const onScreen = new Set(
  Object.values(sources).flatMap((code) =>
    code.split(/['"`<>{}\n]/).map((text) => text.trim().replace(/[（：]?\$?$/, '')),
  ),
);

// Names must equal a whole fragment of the code. The fragment 总结规律共性（$, cut at the brace, is
// stored as 总结规律共性, so the manual quotes it without the count.
test('every name that the manual and the guide quote is on the screen', () => {
  const guide = STUDY_GUIDE.flatMap((chapter) => chapter.sections);
  const missing = [...sections, ...guide].flatMap((section) => {
    const names = section.blocks
      .flatMap(textsOf)
      .join(' ')
      .matchAll(/「([^」]+)」/g);
    return [...names].flatMap(([, name = '']) =>
      onScreen.has(name) ? [] : `${section.id}: ${name}`,
    );
  });
  expect(missing).toEqual([]);
});
