/*
 * Runs the asynchronous and the blocking rename through the same cases, with both file system
 * modules replaced by one shared mock. The platform is faked as well, since it decides which error
 * codes lead to a retry.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { renameNew, renameNewSync } from './renameNew';

/**
 * Mock factories run before ordinary top-level code, so the function they use has to be hoisted
 * too.
 */
const rename = vi.hoisted(() => vi.fn<(from: string, to: string) => void>());
vi.mock('node:fs', async (load) => ({ ...(await load<object>()), renameSync: rename }));
vi.mock('node:fs/promises', async (load) => ({
  ...(await load<object>()),
  // Being async, this turns a throw of the mock into a rejection, as the real function reports
  // errors.
  rename: async (from: string, to: string) => rename(from, to),
}));

const failing = (code: string) => () => {
  throw Object.assign(new Error(code), { code });
};
const setPlatform = (value: string) => Object.defineProperty(process, 'platform', { value });
const { platform } = process;

beforeEach(() => {
  rename.mockReset();
  // Vitest runs a function returned from beforeEach after the test, which restores the real
  // platform.
  return () => setPlatform(platform);
});

test.each([renameNew, renameNewSync])(
  '%o retries while a virus scanner has the file open',
  async (give) => {
    setPlatform('win32');
    // Three failures are queued, one per code; the fourth call succeeds, hence four equal calls
    // below.
    for (const code of ['EBUSY', 'EPERM', 'EACCES']) rename.mockImplementationOnce(failing(code));
    await give('a.new', 'a');
    expect(rename.mock.calls).toEqual(Array.from({ length: 4 }, () => ['a.new', 'a']));

    rename.mockReset().mockImplementation(failing('ENOSPC'));
    // The async wrapper turns the throw of the blocking variant into a rejection.
    await expect(async () => give('a.new', 'a')).rejects.toThrow('ENOSPC');
    // Other systems rename open files; there EPERM means missing rights.
    setPlatform('linux');
    rename.mockReset().mockImplementation(failing('EPERM'));
    await expect(async () => give('a.new', 'a')).rejects.toThrow('EPERM');
    expect(rename).toHaveBeenCalledOnce();
  },
);
