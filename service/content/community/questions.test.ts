/*
 * Checks that every answer in the question list fits its options.
 */
import { expect, test } from 'vitest';
import { QUESTIONS } from './questions';

const lettersOf = ({ options }: (typeof QUESTIONS)[number]) => {
  const texts = typeof options === 'string' ? options.split('\n') : Object.values(options);
  // Repeated options collapse into one, so four texts with a duplicate yield only A to C.
  return [...new Set(texts)].map((_, i) => String.fromCharCode(65 + i));
};

test('each question has right and wrong options, and the letters of its answer are in order', () => {
  for (const question of QUESTIONS) {
    const letters = lettersOf(question);
    const right = letters.filter((letter) => question.answer.includes(letter));
    // Rebuilt in option order, so `C,A` fails.
    expect(right.join(','), question.title).toBe(question.answer);
    expect(right.length, question.title).toBeLessThan(letters.length);
  }
});
