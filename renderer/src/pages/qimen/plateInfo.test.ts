/*
 * Compares heading and caption of one tab that has no chart.
 */
import { expect, test } from 'vitest';
import type { QimenTab } from '../../app';
import { qimenHeading } from '../../export/plates/headings';
import { plateInfoOf, qimenCaption } from './plateInfo';

test('a shared picture leaves out the title of the case, unlike a document', () => {
  const tab = {
    name: '王女士换工作',
    question: '能否成交',
    askTime: '2026-06-21 12:00',
  } as QimenTab;
  expect(qimenHeading(plateInfoOf(tab, null)).subtitle).toContain('王女士');
  // Without the `s` and `m` flags this pattern also demands that the whole caption is a single
  // line ending with the question.
  expect(qimenCaption(tab, null).lines.join('\n')).toMatch(
    /^奇门遁甲 · (?!.*王女士).*占问：能否成交$/,
  );
});
