import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findBrowser } from '@vondrel/shell/findBrowser';
import { wakeInstance } from '@vondrel/shell/instance';
import { userDataFolder } from '@vondrel/shell/userData';
import { PRODUCT_NAME } from './lib/product';
import { isTried, TRIED } from './updater/tried';
import { isNewer, openVersions } from './updater/versions';

const LOOK_MS = 50;

/**
 * Starts an installed build: the newest version in the user's data folder, or this one if there is
 * none or none of them opens a window.
 *
 * Updates don't replace this file of the installed version, nor its launcher. So what these rely on
 * must not change: the marks and folders of `versions.ts`, the socket of the running instance, the
 * places of `runtime/` and `dist/main/launch.js`, and that a launcher with an argument waits until
 * the application ends.
 */
const appDir = fileURLToPath(new URL('../..', import.meta.url));
const own = JSON.parse(readFileSync(join(appDir, 'package.json'), 'utf8')) as { version: string };
const userData = userDataFolder({ name: PRODUCT_NAME, packaged: true });
const versions = openVersions(userData);

// Without a browser, or beside a running instance, no version opens a window. So no newer one is
// tried, and this version handles both.
const canOpen = findBrowser() !== undefined && !(await wakeInstance(userData));
// An older version started this one and has already tried all newer versions.
const mayLook = canOpen && !isTried;
const newer = versions.list().filter((other) => mayLook && isNewer(other, own.version));
const failed: string[] = [];
for (const version of newer) {
  if (versions.hasFailed(version)) continue;
  if (await comesUp(version)) process.exit();
  failed.push(version);
}
const lastWindow = versions.lastWindow(own.version);
process.once('exit', () => {
  // If this version opens no window either, the cause is the browser or the user's data.
  if (versions.lastWindow(own.version) === lastWindow) failed.forEach(versions.forgetFailure);
});
await import('./index');

/** Starts a version and waits until it has a window or has ended. */
function comesUp(version: string): Promise<boolean> {
  const before = versions.lastWindow(version);
  const hasWindow = () => versions.lastWindow(version) !== before;
  versions.noteStart(version);
  return new Promise((resolve) => {
    const child = startIn(versions.folderOf(version));
    const timer = setInterval(() => hasWindow() && finish(true), LOOK_MS);
    child.once('error', () => finish(false));
    // A version that has worked before and exits with code 0 has woken the running instance.
    child.once('exit', (code) => finish(hasWindow() || (code === 0 && before !== undefined)));

    function finish(isUp: boolean): void {
      clearInterval(timer);
      if (!isUp) versions.noteFailure(version);
      resolve(isUp);
    }
  });
}

function startIn(folder: string) {
  // On Windows, child processes end with their parent unless they are detached, and a detached
  // Node.js would open a console for each program that it starts. The launcher there prevents both.
  if (process.platform === 'win32') {
    const launcher = join(folder, `${PRODUCT_NAME}.exe`);
    return spawn(launcher, [TRIED], { detached: true, stdio: 'ignore' });
  }
  const inner = process.platform === 'darwin' ? join(folder, 'Contents', 'Resources') : folder;
  const entry = join(inner, 'dist', 'main', 'launch.js');
  return spawn(join(inner, 'runtime', 'node'), [entry, TRIED], { stdio: 'inherit' });
}
