import type { ConsultDraft, LocalUser } from '@vondrel/bridge';
import { renderToStaticMarkup } from 'react-dom/server';
import { afterEach, expect, test, vi } from 'vitest';
import { AppProvider, useActions } from '../../../app';
import { fakePage } from '../../../lib/fakePage';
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
  const draft = { title: '事业' } as ConsultDraft;
  signIn?.({ uid: '1' } as LocalUser);
  expect(await publish?.('发布话题', () => Promise.resolve(draft))).toBe('');
  expect(published).toEqual([['C7', { text: JSON.stringify(draft), consultNo: 'C7', uid: '1' }]]);
});
