import { beforeEach, expect, test } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import { keepNoteDraft, notePanelKeyOf, readNoteDraft } from './noteDraft';

beforeEach(() => void fakePage());

const type = (uid: string | undefined, scopeKey: string) =>
  keepNoteDraft(notePanelKeyOf(uid, scopeKey), { text: '半句', scopeKey });

test.each<[string, before?: string, after?: string]>([
  ['is saved', undefined, 'case'],
  ['is deleted', 'case', undefined],
])('what is being written beside a board stays there when its case %s', (_what, before, after) => {
  type(before, 'q-1');
  expect(readNoteDraft(after, 'q-1').text).toBe('半句');
  expect(readNoteDraft(before, 'q-1 14:30').text).toBe('');
});

test('beside another hour of a case stands nothing of it, and the other way round', () => {
  type('case', 'q-1');
  expect(readNoteDraft(undefined, 'q-1 14:30').text).toBe('');
  type(undefined, 'q-1 14:30');
  expect(readNoteDraft('case', 'q-1').text).toBe('半句');
  expect(readNoteDraft(undefined, 'q-1 14:30').text).toBe('半句');
});

test('a case that becomes one of another hour keeps what was begun beside both', () => {
  const type = (uid: string | undefined, scopeKey: string, text: string, noteId?: number) =>
    keepNoteDraft(notePanelKeyOf(uid, scopeKey), { text, scopeKey, ...(noteId && { noteId }) });
  type('case', 'q-1', '甲');
  type(undefined, 'q-1 14:30', '乙');
  expect(readNoteDraft('case', 'q-1 14:30').text).toBe('甲\n乙');
  type('case', 'q-1', '改到一半', 7);
  type(undefined, 'q-1 16:30', '丙');
  expect(readNoteDraft('case', 'q-1 16:30')).toMatchObject({ text: '改到一半', begun: '丙' });
});
