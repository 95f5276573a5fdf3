/*
 * Checks when the automatic update asks for a file, by moving the clock and counting the requests
 * for pack files. The steps build on each other, since the time of the last check and the noted
 * failures live on in their modules.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getPackEntries } from './content';
import { downloadPack } from './download';
import { getSilentFailures } from './silentFailures';
import { openTestSource } from './testSource';
import { silentDailyCheck } from './updates';

const MINUTE = 60_000;
let source: Awaited<ReturnType<typeof openTestSource>>;
beforeEach(async () => {
  source = await openTestSource();
  // Only the date is faked; real timers must run on for the downloads.
  vi.useFakeTimers({ toFake: ['Date'] });
});
afterEach(async () => {
  vi.useRealTimers();
  await source.close();
});

test('new versions are installed automatically; a file that failed is not tried again for hours', async () => {
  const checkAfter = async (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * MINUTE);
    source.asked = [];
    await silentDailyCheck();
    return source.asked.length;
  };
  source.publish('a', [{ id: '1' }]);
  // Never installed, so its status is 'available' and the check doesn't ask for it.
  source.publish('b', []);
  await downloadPack('a');
  source.publish('a', [{ id: '2' }], { version: '2' });
  expect(await checkAfter(0)).toBe(1);
  expect(getPackEntries('a')).toEqual([{ id: '2' }]);

  source.publish('a', [{ id: '3' }], { version: '3', md5: 'wrong' });
  // Nine minutes after the last check is too soon; two more make eleven, and the check runs.
  expect(await checkAfter(9)).toBe(0);
  expect(await checkAfter(2)).toBe(1);
  expect(getSilentFailures()).toMatchObject([
    { packId: 'a', md5: 'wrong', msg: expect.stringContaining('校验失败') },
  ]);
  // 350 minutes are less than the six hours for which the same checksum is held back.
  expect(await checkAfter(350)).toBe(0);
  // Now the checksum is the right one, so it differs from the one noted with the failure.
  source.publish('a', [{ id: '3' }], { version: '3' });
  expect(await checkAfter(10)).toBe(1);
  expect(getSilentFailures()).toEqual([]);
});
