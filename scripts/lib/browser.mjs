/*
 * Makes sure that a usable browser and the needed fonts are present, and installs them itself only
 * as root on Debian with no browser path configured. Everywhere else missing fonts cause just a
 * message, while a missing browser throws an error whose advice depends on the system. The
 * application must be built first, because the search for a browser comes from `dist`.
 */
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { root } from './root.mjs';
import { collect } from './run.mjs';

/**
 * Gives `debian` for a line `ID=debian`, with or without the quote. `VERSION_ID` does not match,
 * since `^` ties the pattern to the start of a line. Without the file the result is undefined.
 */
function linuxName() {
  const file = '/etc/os-release';
  return existsSync(file) ? /^ID="?(\w+)/m.exec(readFileSync(file, 'utf8'))?.[1] : undefined;
}

/** Debian's font packages, each with the pattern by which fc-list finds such a font. */
const FONTS = { 'fonts-noto-cjk': ':lang=zh', 'fonts-noto-color-emoji': ':charset=1f5c2' };

async function missingFonts() {
  if (process.platform !== 'linux') return [];
  const found = await Promise.all(
    Object.values(FONTS).map((pattern) => collect('fc-list', [pattern, 'family'])),
  );
  // If fc-list itself is missing, so are the fonts.
  const isMissing = ({ code, output }) => code !== 0 || output.trim() === '';
  return Object.keys(FONTS).filter((_name, index) => isMissing(found[index]));
}

/** The pages need an installed browser, and fonts with Chinese characters and emoji. */
export async function ensureBrowser() {
  // Imported only here, because a static import would fail before the build has written the file.
  // The URL form is needed since a Windows path such as `C:\…` is no valid import specifier.
  const { findBrowser } = await import(
    pathToFileURL(path.join(root, 'dist/main/findBrowser.js')).href
  );
  const missing = [...(findBrowser() ? [] : ['chromium']), ...(await missingFonts())];
  if (missing.length === 0) return;
  const system = linuxName();
  // The system is compared first because `process.getuid` does not exist on Windows.
  if (system === 'debian' && process.getuid() === 0 && !process.env.VONDREL_BROWSER) {
    console.log(`Installing ${missing.join(' and ')} …`);
    for (const args of [['update'], ['install', '-y', '--no-install-recommends', ...missing]]) {
      const { code, output } = await collect('apt-get', args, {
        DEBIAN_FRONTEND: 'noninteractive',
      });
      // A failed step is only printed. Whether to go on is decided by looking for the browser
      // again.
      if (code !== 0) console.error(output.trim());
    }
    if (findBrowser()) return;
  }
  if (findBrowser())
    console.log(
      'Some characters cannot be displayed: install the fonts Noto Sans CJK and Noto Color Emoji.',
    );
  else throw new Error(advice(system));
}

function advice(system) {
  if (process.env.VONDREL_BROWSER)
    return `VONDREL_BROWSER is not the path of a browser that can be used: ${process.env.VONDREL_BROWSER}`;
  if (system === 'debian')
    return 'Vondrel needs a browser: run "sudo apt-get install chromium fonts-noto-cjk fonts-noto-color-emoji" and start again.';
  if (system === 'ubuntu')
    return 'Vondrel needs Google Chrome or Microsoft Edge, installed from the .deb file of its web site (the chromium of Ubuntu is a snap and cannot be used).';
  return 'Vondrel needs Google Chrome, Microsoft Edge or Chromium: install one, or put the path of its program into VONDREL_BROWSER.';
}
