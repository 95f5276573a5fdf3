import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { doOnce } from './doOnce';
import { fakePage } from './fakePage';
import { keptText, setKept } from './kept';

beforeEach(() => {
  fakePage();
  vi.useFakeTimers();
});
afterEach(async () => {
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const UNANSWERED = Object.assign(new Error('Bad Gateway'), { failureCode: 'unanswered' });

/** A fake service that stores tips and may lose its answers. */
function purse() {
  const tips = ['earlier'];
  const tip = (failure?: Error, isDone = true) =>
    doOnce({
      key: 'tip',
      find: async () => [[...tips]],
      act: async () => {
        if (isDone) tips.push(`tip ${tips.length}`);
        if (failure) throw failure;
      },
    });
  return { tips, tip };
}

test('a tip that arrived is not sent again when only its answer was lost', async () => {
  const { tips, tip } = purse();
  await expect(tip(UNANSWERED)).rejects.toThrow();
  expect(await tip()).toBe(true);
  expect(tips).toHaveLength(2);
  // The next call is a new tip.
  expect(await tip()).toBe(false);
  expect(tips).toHaveLength(3);
});

test('a tip that never arrived, or was refused, is sent again', async () => {
  const { tips, tip } = purse();
  for (const failure of [UNANSWERED, new Error('余额不足')]) {
    await expect(tip(failure, false)).rejects.toThrow(failure);
  }
  await tip();
  expect(tips).toHaveLength(2);
});

test('the same tip a day later is a new one', async () => {
  const { tips, tip } = purse();
  await expect(tip(UNANSWERED)).rejects.toThrow();
  vi.advanceTimersByTime(25 * 3600_000);
  await tip();
  expect(tips).toHaveLength(3);
});

test('a second press while the first request runs sends nothing', async () => {
  const { tips, tip } = purse();
  expect(await Promise.all([tip(), tip()])).toEqual([false, true]);
  expect(tips).toHaveLength(2);
});

test('a request of a closed window gets time to arrive', async () => {
  const { tips, tip } = purse();
  const at = Date.now();
  setKept({ 'unanswered:tip': JSON.stringify({ before: ['earlier'], at, until: at + 10_000 }) });
  const again = tip();
  await vi.advanceTimersByTimeAsync(4000);
  tips.push('late');
  await vi.advanceTimersByTimeAsync(2000);
  expect(await again).toBe(true);
  expect(tips).toEqual(['earlier', 'late']);
});

test.each([
  ['timed out', 10_000, 13_000],
  ['lost its connection', 1000, 7000],
])('a request that %s may still arrive', async (_, failsAfter, arrivesAfter) => {
  const { tips, tip } = purse();
  const slow = () =>
    doOnce({
      key: 'tip',
      find: async () => [[...tips]],
      act: async () => {
        setTimeout(() => tips.push('late'), arrivesAfter);
        await new Promise((resolve) => setTimeout(resolve, failsAfter));
        throw Object.assign(new Error('fetch failed'), { failureCode: 'unanswered' });
      },
    });
  const first = expect(slow()).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(failsAfter);
  await first;
  const again = tip();
  await vi.advanceTimersByTimeAsync(8000);
  expect(await again).toBe(true);
  expect(tips).toEqual(['earlier', 'late']);
});

test('a new entry in only one of two lists is not ours', async () => {
  const places = [['a'], ['b']];
  const act = vi.fn<() => Promise<void>>().mockRejectedValueOnce(UNANSWERED);
  const pay = () => doOnce({ key: 'pay', find: async () => structuredClone(places), act });
  await expect(pay()).rejects.toThrow();
  places[0]!.push('another');
  expect(await pay()).toBe(false);
  expect(act).toHaveBeenCalledTimes(2);
});

test('nothing is sent again while a list that had entries is missing', async () => {
  let entries: (string | undefined)[] = [undefined];
  const act = vi.fn<() => Promise<void>>().mockRejectedValueOnce(UNANSWERED);
  const pay = () => doOnce({ key: 'pay', find: async () => [entries], act });
  await expect(pay()).rejects.toThrow();
  entries = [];
  await expect(pay()).rejects.toThrow('没有查到上一次是否成功');
  entries = [undefined, 'ours'];
  expect(await pay()).toBe(true);
  expect(act).toHaveBeenCalledTimes(1);
});

test('nothing is sent if the try cannot be stored first', async () => {
  const { tips, tip } = purse();
  const error = '磁盘空间不足，没有保存。请腾出空间后重试';
  fakePage({ 'kept.keep': () => Promise.resolve({ ok: false, error }) });
  await expect(tip()).rejects.toThrow(error);
  expect(tips).toEqual(['earlier']);
  expect(keptText('unanswered:tip')).toBeNull();
});
