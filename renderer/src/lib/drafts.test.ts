import { afterEach, expect, test, vi } from 'vitest';
import { draftOf, keepDraft, onDraftsTyped } from './drafts';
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

test('another window hears what is typed and ended, not what makes room', () => {
  const { stored } = fakePage();
  const heard: unknown[] = [];
  onDraftsTyped((key, draft) => heard.push([key, draft]));
  const elsewhere = (key: string, draft: unknown) => {
    const oldValue = stored.get('vdl.drafts') ?? null;
    keepDraft(key, draft);
    const change = { key: 'vdl.drafts', oldValue, newValue: stored.get('vdl.drafts') };
    window.dispatchEvent(Object.assign(new Event('storage'), change));
  };
  elsewhere('first', '一');
  elsewhere('second', '二');
  elsewhere('second', null);
  expect(heard).toEqual([
    ['first', '一'],
    ['second', '二'],
    ['second', undefined],
  ]);
  for (let i = 0; i < 50; i++) elsewhere(`more ${i}`, '多');
  expect(heard).not.toContainEqual(['first', undefined]);
});
