/*
 * Checks that a caption needs a title, loses padding and an empty subtitle, and keeps to 60
 * characters: 5 + 55 fit whole, while 5 + 56 become 59 and an ellipsis.
 */
import { expect, test } from 'vitest';
import type { ExportHeading } from '../plates/headings';
import { questionCaption } from './caption';

const captionOf = (heading: Partial<ExportHeading>) => questionCaption('六爻', heading).lines;

test('a caption starts with the kind and is cut to 60 characters', () => {
  expect(captionOf({ subtitle: '乾·一世' })).toEqual([]);
  expect(captionOf({ title: ' 天风姤 ', subtitle: '' })).toEqual(['六爻 · 天风姤']);
  // 「六爻 · 」 takes 5 of them.
  expect(captionOf({ title: '字'.repeat(55) })).toEqual([`六爻 · ${'字'.repeat(55)}`]);
  expect(captionOf({ title: '字'.repeat(56) })).toEqual([`六爻 · ${'字'.repeat(54)}…`]);
});
