import { expect, test } from 'vitest';
import { plateCaptionOf, type ShareTarget } from './caption';

const captionOf = (part: Partial<ShareTarget>) =>
  plateCaptionOf({ kind: '六爻', capture: async () => '', ...part });

test('a caption starts with the kind and is cut to 60 characters', () => {
  expect(captionOf({ subtitle: '乾·一世' })).toBe('');
  expect(captionOf({ title: ' 天风姤 ', subtitle: '' })).toBe('六爻 · 天风姤');
  // 「六爻 · 」 takes 5 of them.
  expect(captionOf({ title: '字'.repeat(55) })).toBe(`六爻 · ${'字'.repeat(55)}`);
  expect(captionOf({ title: '字'.repeat(56) })).toBe(`六爻 · ${'字'.repeat(54)}…`);
});
