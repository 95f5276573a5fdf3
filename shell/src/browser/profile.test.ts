/*
 * Runs `releaseProfile` against live child processes whose ids are put into a handmade lock. The
 * tests share one folder, and the second can create its link only because the first leaves none
 * behind.
 */
import { spawn } from 'node:child_process';
import { lstatSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { releaseProfile } from './profile';

const folder = mkdtempSync(path.join(tmpdir(), 'profile-'));
const lock = path.join(folder, 'SingletonLock');
afterAll(() => rmSync(folder, { recursive: true }));

test('a profile is free once its last browser has ended, even if the computer was renamed', async () => {
  const start = performance.now();
  // The folder is passed as an unused argument because `releaseProfile` looks for it in the
  // command line of the process.
  const browser = spawn(process.execPath, ['-e', 'setTimeout(() => {}, 300)', folder]);
  symlinkSync(`former-name-${browser.pid}`, lock);
  await releaseProfile(folder);
  expect(performance.now() - start).toBeGreaterThanOrEqual(300);
  expect(lstatSync(lock, { throwIfNoEntry: false })).toBeUndefined();
  // Without a lock, the call must still succeed.
  await releaseProfile(folder);
});

test('a process id that belongs to another program by now delays no start', async () => {
  const other = spawn(process.execPath, ['-e', 'setTimeout(() => {}, 60_000)']);
  // This process runs too, but its command line lacks the folder.
  symlinkSync(`computer-${other.pid}`, lock);
  await releaseProfile(folder);
  expect(lstatSync(lock, { throwIfNoEntry: false })).toBeUndefined();
  expect(other.exitCode).toBeNull();
  other.kill();
});
