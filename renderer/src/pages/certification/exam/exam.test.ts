/*
 * Checks the pure helpers of the exam: reading options from their text formats, choosing letters,
 * and merging answers from two places. No storage or service is involved; each case passes plain
 * objects and compares the outcome.
 */
import { expect, test } from 'vitest';
import { choose, countAnswered, joinAnswers, sharedFromHere } from './answers';
import { readOptions } from './options';

// A leading letter is dropped from a line only if it matches the line's place, so "D. 甲" stays
// whole in first place. "12" is valid JSON but no object, so it is read as a line of text.
test.each([
  ['', []],
  ['["甲","B. 乙","C、 丙"]', ['甲', '乙', '丙']],
  ['{"A":"甲","B":"B. 乙"}', ['甲', '乙']],
  ['{"甲":"阳","乙":"阴"}', ['甲. 阳', '乙. 阴']],
  ['甲\n\nB. 乙\r\n丙', ['甲', '乙', '丙']],
  ['D. 甲\n12', ['D. 甲', '12']],
  ['12', ['12']],
])('the options of %j', (text, options) => {
  expect(readOptions(text)).toEqual(options);
});

test('keeps one letter or several, and a second click clears a letter', () => {
  // Without a `questionType` the question takes a single letter, so B replaces A.
  const one = { questionId: 1, index: 1, title: '' };
  const several = { questionId: 2, index: 2, title: '', questionType: 'MULTI_CHOICE' };
  let answers = choose(choose({}, one, 'A'), one, 'B');
  answers = choose(choose(answers, several, 'C'), several, 'A');
  expect(answers).toEqual({ q_1: 'B', q_2: 'A,C' });
  // Clearing the only letter leaves an empty string under the key instead of removing it, so that
  // a merge can see the change. `countAnswered` skips it.
  answers = choose(choose(answers, one, 'B'), several, 'C');
  expect(answers).toEqual({ q_1: '', q_2: 'A' });
  expect(countAnswered(answers)).toBe(1);
});

test.each([
  ['no answers here, as on another computer', {}, {}, { q_1: 'A' }, { q_1: 'A' }],
  [
    'chosen here last, and not saved',
    { q_1: 'A' },
    { q_1: 'B', q_2: 'C' },
    { q_1: 'A' },
    { q_1: 'B', q_2: 'C' },
  ],
  ['taken back here', { q_1: 'A' }, { q_1: '' }, { q_1: 'A' }, { q_1: '' }],
  ['changed elsewhere', { q_1: 'A' }, { q_1: 'A', q_2: 'C' }, { q_1: 'B' }, { q_1: 'B', q_2: 'C' }],
  ['changed in both places', {}, { q_1: 'A' }, { q_1: 'B' }, { q_1: 'B' }],
])('merges answers that differ: %s', (_name, before, here, saved, answers) => {
  expect(joinAnswers(before, here, saved)).toEqual(answers);
});

/**
 * Three states of the same answer; in the cases below, A is what the service was known to have.
 */
const [A, B, C] = [{ q_1: 'A' }, { q_1: 'B' }, { q_1: 'C' }];

test.each([
  ['B was sent without a reply, then A chosen again', [B], A, B, A],
  ['B arrived only after C', [B, C], C, B, C],
  ['B never arrived', [B], B, A, B],
  ['C was chosen on another computer', [B], A, C, C],
])('the service had A: %s', (_name, sent, here, saved, answers) => {
  // Here the local answers are the later ones and win, unlike in the test above. In the second
  // case the saved B was sent from here, so it becomes the common base, and C counts as the newer
  // change.
  expect(joinAnswers(sharedFromHere(A, sent, saved), saved, here)).toEqual(answers);
});
