import { afterEach, expect, test, vi } from 'vitest';
import { draftOf, keepDraft } from './drafts';
import { fakePage } from './fakePage';

afterEach(() => vi.unstubAllGlobals());

test('what is typed stays, also where the storage is broken or full', () => {
  fakePage();
  localStorage.setItem('vdl.drafts', '{}');
  keepDraft('a', '甲');
  expect(draftOf('a')).toBe('甲');
  vi.stubGlobal('localStorage', {
    getItem: () => '[["a","甲"]]',
    setItem() {
      throw new Error('full');
    },
  });
  keepDraft('a', '甲乙');
  expect(draftOf('a')).toBe('甲乙');
});

test('the oldest of very many is forgotten', () => {
  fakePage();
  for (let n = 0; n < 60; n++) keepDraft(`note ${n}`, '…');
  expect(draftOf('note 0')).toBeUndefined();
  expect(draftOf('note 59')).toBe('…');
});
