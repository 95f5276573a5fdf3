/*
 * Looks for a browser that can be started, first in the folders of PATH and then in the usual
 * install places of the platform. Each candidate must be executable, not confined by snap and not
 * excluded by the caller.
 */
import { accessSync, constants, readFileSync, realpathSync, statSync } from 'node:fs';
import path from 'node:path';

const COMMANDS = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'chrome',
];

function usualPlaces(): string[] {
  const env = process.env;
  if (process.platform === 'darwin')
    return ['Google Chrome', 'Microsoft Edge', 'Chromium'].flatMap((name) =>
      ['', env.HOME ?? ''].map((home) => `${home}/Applications/${name}.app/Contents/MacOS/${name}`),
    );
  // A variable that is not set contributes no paths.
  if (process.platform === 'win32')
    return [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].flatMap((root) =>
      root
        ? [
            'Google\\Chrome\\Application\\chrome.exe',
            'Microsoft\\Edge\\Application\\msedge.exe',
            'Chromium\\Application\\chrome.exe',
          ].map((file) => path.join(root, file))
        : [],
    );
  return ['/usr/bin', '/usr/local/bin', '/opt/google/chrome', '/opt/microsoft/msedge'].flatMap(
    (folder) => COMMANDS.map((name) => path.join(folder, name)),
  );
}

/** Ubuntu's chromium runs as a snap, which may not use the hidden folder of our profile. */
function isConfined(file: string): boolean {
  if (process.platform !== 'linux') return false;
  const target = realpathSync(file);
  if (target.startsWith('/snap/') || target === '/usr/bin/snap') return true;
  // A small file may be a script that starts the snap. The size is tested first, so a large binary
  // is never read.
  return statSync(target).size < 10_000 && readFileSync(target, 'utf8').includes('/snap/bin/');
}

/**
 * A missing file makes `accessSync` throw and so counts as unusable. `isUsable` relies on this,
 * because it resolves the real path only afterwards.
 */
function canRun(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return !isConfined(file);
  } catch {
    return false;
  }
}

/**
 * An installed Chromium-family browser: the one that VONDREL_BROWSER names, otherwise the first one
 * found. Browsers in `except` are passed over, whatever name leads to them.
 */
export function findBrowser(except: readonly string[] = []): string | undefined {
  // Links are resolved on both sides, so another link to an excluded browser is excluded too. Each
  // path given here must exist, or `realpathSync` throws.
  const others = except.map((file) => realpathSync(file));
  const isUsable = (file: string) => canRun(file) && !others.includes(realpathSync(file));
  const wanted = process.env.VONDREL_BROWSER;
  // There is no fallback: if the named browser is unusable, the result is undefined.
  if (wanted) return isUsable(wanted) ? wanted : undefined;
  const ending = process.platform === 'win32' ? '.exe' : '';
  // Relative and empty entries of PATH are dropped, so the current folder is not searched through
  // them.
  const onPath = (process.env.PATH ?? '')
    .split(path.delimiter)
    .filter((folder) => path.isAbsolute(folder))
    .flatMap((folder) => COMMANDS.map((name) => path.join(folder, name + ending)));
  return [...onPath, ...usualPlaces()].find(isUsable);
}
