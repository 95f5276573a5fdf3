import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { doOnce } from './doOnce';
import { fakePage } from './fakePage';

beforeEach(() => void fakePage());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const UNANSWERED = Object.assign(new Error('Bad Gateway'), { failureCode: 'unanswered' });

/** A service that has some tips, and may lose its answers. */
function purse() {
  const tips = ['earlier'];
  const tip = (failure?: Error, isDone = true) =>
    doOnce({
      key: 'tip',
      find: async () => [...tips],
      act: async () => {
        if (isDone) tips.push(`tip ${tips.length}`);
        if (failure) throw failure;
      },
    });
  return { tips, tip };
}

test('what was done although its answer was lost is not done again', async () => {
  const { tips, tip } = purse();
  await expect(tip(UNANSWERED)).rejects.toThrow();
  expect(await tip()).toBe(true);
  expect(tips).toHaveLength(2);
  // Then it is meant anew.
  expect(await tip()).toBe(false);
  expect(tips).toHaveLength(3);
});

test('what never arrived, or was refused, is tried again', async () => {
  const { tips, tip } = purse();
  for (const failure of [UNANSWERED, new Error('余额不足')]) {
    await expect(tip(failure, false)).rejects.toThrow(failure);
  }
  await tip();
  expect(tips).toHaveLength(2);
});

test('the same on another day is no second try', async () => {
  const { tips, tip } = purse();
  vi.useFakeTimers({ toFake: ['Date'] });
  await expect(tip(UNANSWERED)).rejects.toThrow();
  vi.advanceTimersByTime(25 * 3600_000);
  await tip();
  expect(tips).toHaveLength(3);
});
