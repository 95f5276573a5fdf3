import type { KeptChange, OkResult } from '@vondrel/bridge';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { draftOf, findDraft, keepDraft, onDraftsTyped } from './drafts';
import { fakePage } from './fakePage';
import { keepText, keptText, loadKept, onKeepFailure, setKept } from './kept';
import { takeOverLocal } from './keptBefore';
import { openTry } from './openTries';

let tellWindow: (change: KeptChange) => void;
let answer: OkResult;
const operations = {
  'kept.onChanged': (listener: typeof tellWindow) => (tellWindow = listener),
  'kept.getAll': async () => ({ 'draft:a': '"甲"' }),
  'kept.keep': async () => answer,
};

beforeEach(() => {
  answer = { ok: true };
  fakePage(operations);
});

test('a window hears what others type, also while it loads the kept texts', async () => {
  const loading = loadKept();
  tellWindow({ key: 'draft:a', text: '"甲乙"' });
  await loading;
  expect(draftOf('a')).toBe('甲乙');

  const heard: unknown[] = [];
  onDraftsTyped((key, draft) => heard.push([key, draft]));
  tellWindow({ key: 'draft:b', text: '"二"' });
  tellWindow({ key: 'vdl.session.v1', text: '{}' });
  tellWindow({ key: 'draft:b', text: null });
  expect(heard).toEqual([
    ['b', '二'],
    ['b', undefined],
  ]);
});

test('a text that cannot be stored is reported once and stays in the window', async () => {
  const told: string[] = [];
  onKeepFailure((reason) => told.push(reason));
  answer = { ok: false, error: '磁盘空间不足' };
  for (const text of ['一', '一二', '一二三']) keepDraft('a', text);
  await vi.waitFor(() => expect(told).toEqual(['磁盘空间不足']));
  expect(draftOf('a')).toBe('一二三');
});

test('a garbled text counts as missing, and the others stay', () => {
  setKept({ 'draft:a': '{"text":"半', 'unanswered:tip': '{"at', 'draft:b': '{"text":"整句"}' });
  expect([draftOf('a'), openTry('tip')]).toEqual([undefined, undefined]);
  expect(findDraft((_, draft) => (draft as { text: string }).text === '整句')).toBe('b');
});

test('texts that builds before 1.0.0 left in local storage are taken over once', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { stored } = fakePage(operations);
  const leave = () => {
    stored.set('vdl.session.v1', 'old tabs');
    stored.set('vdl.drafts', '[["note",{"text":"半句"}],["unanswered:tip",{"at":1}]]');
    stored.set('vdl.skin', 'ink');
  };
  leave();
  takeOverLocal();
  expect(keptText('vdl.session.v1')).toBe('old tabs');
  expect(draftOf('note')).toEqual({ text: '半句' });
  expect(keptText('unanswered:tip')).toBe('{"at":1}');
  // The older build still finds them if this one fails to start, and so does the next start if the
  // disk is full.
  answer = { ok: false, error: '磁盘空间不足' };
  await vi.runAllTimersAsync();
  expect(stored.size).toBe(3);
  answer = { ok: true };
  keepText('taken:vdl.drafts', null);
  takeOverLocal();
  expect(draftOf('note')).toEqual({ text: '半句' });
  await vi.runAllTimersAsync();
  expect([...stored.keys()]).toEqual(['vdl.skin']);

  // After a power cut, local storage may have the old texts again.
  keepText('vdl.session.v1', 'new tabs');
  leave();
  takeOverLocal();
  expect(keptText('vdl.session.v1')).toBe('new tabs');

  // The older build has run once more.
  keepText('vdl.session.v1', '{"tabs":[{"id":"a"}],"liuyaoTabs":[{"id":"cast"}]}');
  stored.set('vdl.session.v1', '{"tabs":[{"id":"b"}],"liuyaoTabs":[]}');
  takeOverLocal();
  expect(JSON.parse(keptText('vdl.session.v1')!)).toEqual({
    tabs: [{ id: 'b' }, { id: 'a' }],
    liuyaoTabs: [{ id: 'cast' }],
  });
  keepDraft('note', { text: '整句' });
  stored.set('vdl.drafts', '[["note",{"text":"旧版所写"}]]');
  takeOverLocal();
  expect(draftOf('note')).toEqual({ text: '旧版所写\n整句' });
});
