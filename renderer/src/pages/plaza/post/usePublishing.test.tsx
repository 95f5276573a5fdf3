import type { ConsultDraft, LocalUser } from '@vondrel/bridge';
import { renderToStaticMarkup } from 'react-dom/server';
import { afterEach, expect, test, vi } from 'vitest';
import { AppProvider, useActions } from '../../../app';
import { fakePage } from '../../../lib/fakePage';
import { setKept } from '../../../lib/kept';
import { usePublishing } from './usePublishing';

afterEach(() => vi.unstubAllGlobals());

// Otherwise a topic whose answer is lost could be paid for again after a restart.
test('the number of the saved draft is on the disk before the topic is published', async () => {
  const disk = new Map<string, string>();
  const published: unknown[] = [];
  fakePage({
    'kept.keep': async (key: string, text: string) => {
      await new Promise((resolve) => setTimeout(resolve));
      disk.set(key, text);
      return { ok: true };
    },
    'community.saveDraft': () => Promise.resolve({ consultNo: 'C7' }),
    'community.publish': (consultNo: string) => {
      published.push([consultNo, JSON.parse(disk.get('draft:topic saved') ?? 'null')]);
      return Promise.resolve({ consultNo });
    },
  });
  const publish = publishing();
  const draft = { title: '事业' } as ConsultDraft;
  expect(await publish('发布话题', () => Promise.resolve(draft))).toBe('');
  expect(published).toEqual([['C7', { text: JSON.stringify(draft), consultNo: 'C7', uid: '1' }]]);
});

// The answer to the last request was lost, and the user has changed the topic since then.
test.each([
  ['the service still has it', () => Promise.resolve({}), '没有查到话题是否已经发布', 0],
  ['it was deleted', () => Promise.reject(new Error('话题不存在')), '', 1],
])('a topic is in no list, and %s', async (_, detail, told, saved) => {
  const { sent } = fakePage({
    'community.myDrafts': () => Promise.resolve({ list: [] }),
    'community.myAsked': () => Promise.resolve({ list: [] }),
    'community.detail': detail,
    'community.saveDraft': () => Promise.resolve({ consultNo: 'C8' }),
  });
  setKept({ 'draft:topic saved': JSON.stringify({ text: '{}', consultNo: 'C7', uid: '1' }) });
  const publish = publishing();
  const draft = { title: '事业' } as ConsultDraft;
  expect(await publish('发布话题', () => Promise.resolve(draft))).toContain(told);
  expect(sent.filter(([name]) => name === 'community.saveDraft')).toHaveLength(saved);
});

test('a topic whose draft was deleted elsewhere can be published again', async () => {
  const draft = { title: '事业' } as ConsultDraft;
  const gone = () => Promise.reject(new Error('话题不存在'));
  fakePage({
    'community.myDrafts': () => Promise.resolve({ list: [] }),
    'community.myAsked': () => Promise.resolve({ list: [] }),
    'community.detail': gone,
    'community.publish': gone,
  });
  const saved = { text: JSON.stringify(draft), consultNo: 'C7', uid: '1' };
  setKept({ 'draft:topic saved': JSON.stringify(saved) });
  expect(await publishing()('发布话题', () => Promise.resolve(draft))).toContain('会重新发布');
});

/** `publish` of a form in which user 1 writes a topic. */
function publishing(): ReturnType<typeof usePublishing>['publish'] {
  let publish: ReturnType<typeof usePublishing>['publish'] | undefined;
  let signIn: ReturnType<typeof useActions>['loginUser'] | undefined;
  function Topic() {
    signIn = useActions().loginUser;
    publish = usePublishing('topic', () => {}).publish;
    return null;
  }
  renderToStaticMarkup(
    <AppProvider>
      <Topic />
    </AppProvider>,
  );
  signIn?.({ uid: '1' } as LocalUser);
  return publish!;
}
