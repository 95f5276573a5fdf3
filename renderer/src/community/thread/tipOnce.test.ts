/*
 * Checks how `tipOnce` settles a tip whose answer was lost. Each case fakes the service's tips,
 * payments and user, stores the unanswered try, and then tips again with another amount. The
 * earlier try counts as done only if both a tip and a payment match it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import { setKept } from '../../lib/kept';
import { tipOnce } from './tipOnce';

afterEach(() => vi.unstubAllGlobals());

const ME = { uid: '1', nickname: '小满' };

// The answer to a tip of 100 coins was lost. Since then these entries are new at the service.
test.each([
  ['the tip', { fromNickname: '小满', amount: 100 }, -100, true],
  ['the tip of a user who was renamed', { fromNickname: '大满', amount: 100 }, -100, true],
  [
    'the tip of another user, and a tip elsewhere',
    { fromNickname: '云山', amount: 100 },
    -100,
    false,
  ],
  ['another amount from the same user', { fromNickname: '小满', amount: 50 }, -50, false],
  ['the tip of a namesake', { fromNickname: '小满', amount: 100 }, undefined, false],
])('%s', async (_, tip, paid, wasDone) => {
  // The service reports the new nickname while `ME` holds the old one, so tips under either name
  // count as the user's own.
  const { sent } = fakePage({
    'community.tipsByResponse': () => Promise.resolve([{ tipId: 'new', ...tip }]),
    'pay.transactions': () =>
      Promise.resolve({
        records: paid ? [{ transNo: 'new', transType: 'CONSUME_TIP', amount: paid }] : [],
      }),
    'auth.userInfo': () => Promise.resolve({ nickname: '大满' }),
  });
  // The key ends in what `tipOnce` builds from uid 1 and response r1. With `before` empty, the
  // entry `new` counts as having appeared since.
  setKept({ 'unanswered:tip 1 r1': JSON.stringify({ before: [], amount: 100, at: Date.now() }) });
  // The user may choose another amount this time.
  expect(await tipOnce(ME, { scene: 'response', responseId: 'r1' }, 'c1', 10)).toBe(wasDone);
  const tips = sent.filter(([name]) => name === 'community.tip');
  // Either nothing is sent, or one tip with the new amount of 10, not the stored 100.
  expect(tips).toEqual(wasDone ? [] : [['community.tip', { responseId: 'r1', amount: 10 }]]);
});
