/*
 * Starts the same application twice within one process. The second start must find the first one's
 * socket in the substitute folder and wake it.
 */
import { chmodSync, mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { becomeOnlyInstance } from './instance';

const folder = mkdtempSync(path.join(tmpdir(), 'i-'));
afterAll(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

// Windows has no folder for sockets.
test.skipIf(process.platform === 'win32')(
  'if others can write into the folder for the socket, the application uses another one',
  async () => {
    vi.stubEnv('TMPDIR', folder);
    const usual = path.join(folder, `vondrel-${process.getuid?.()}`);
    mkdirSync(usual);
    // The umask may remove write permissions from a new folder, so they are set afterwards.
    chmodSync(usual, 0o777);
    const woken = vi.fn<() => void>();
    // Too long for a socket of its own.
    const start = () => becomeOnlyInstance(path.join(folder, 'archive'.repeat(20)), woken);

    const first = await start();
    expect(first?.address()).toContain(`${usual}-1`);
    // Now the usual name is free again. A start that took it would miss the running instance in
    // the other folder.
    rmSync(usual, { recursive: true });
    expect(await start()).toBeUndefined();
    expect(woken).toHaveBeenCalledOnce();
    first?.close();
  },
);
