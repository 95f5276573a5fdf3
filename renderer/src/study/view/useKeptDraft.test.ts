import { expect, test } from 'vitest';
import { createStore } from '../../app/store';
import { keepDraft } from '../../lib/drafts';
import { fakePage } from '../../lib/fakePage';
import { keptQuestion, takeQuestion } from './useKeptDraft';

test('a question stays a draft until it is sent, and does not replace the next one', () => {
  fakePage();
  const draft = createStore({ text: '事业如何？' }, (next) => next);
  draft.subscribe(() => keepDraft('question', draft.get().text));
  const sent = takeQuestion(draft, 'question');
  expect([draft.get().text, keptQuestion('question')]).toEqual(['', '事业如何？']);
  sent();
  expect(keptQuestion('question')).toBe('');

  draft.set({ text: '财运如何？' });
  const sentLate = takeQuestion(draft, 'question');
  draft.set({ text: '再' });
  sentLate();
  expect(keptQuestion('question')).toBe('再');
});
