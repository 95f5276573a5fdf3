import { readFileSync } from 'node:fs';
import type { ShellDialogs, StartShell } from './api';
import { Application } from './application';
import type { Boxes } from './boxes/box';
import { linuxBoxes } from './boxes/linux';
import { macBoxes } from './boxes/mac';
import { testedBoxes } from './boxes/tested';
import { unseenBoxes } from './boxes/unseen';
import { windowsBoxes } from './boxes/windows';
import { withEnding } from './boxes/withEnding';
import { createClipboard } from './clipboard';
import { Content, PAGES_ORIGIN } from './content';
import { images } from './images';
import { Messages } from './messages';
import type { PageFacts } from './page/facts';
import { createSecrets, testedEntry } from './secrets';
import { WindowList } from './windowList';

export type * from './api';

const OUTSIDE = new Set(['http:', 'https:', 'mailto:']);

export const startShell: StartShell = (options) => {
  // Tests control the application over its IPC channel. Installed builds never allow that.
  const tested =
    !options.packaged && process.env.VONDREL_TEST === '1' && process.send !== undefined;
  const headless = tested ? process.env.VONDREL_SHOW !== '1' : !hasDisplay();
  const boxes = tested ? testedBoxes() : headless ? unseenBoxes : nativeBoxes(options.launcher);
  const app = new Application({ ...options, headless, tested, boxes });
  const content = new Content(options.pagesDir);
  const messages = new Messages(content);

  function preload(): string {
    const facts: PageFacts = {
      origin: PAGES_ORIGIN,
      platform: process.platform,
      versions: app.versions,
      schemes: content.schemes,
      tested,
      // Tests press these keys to see that users can't.
      mayDebug: !options.packaged && !tested,
    };
    const script = readFileSync(options.preloadFile, 'utf8');
    return `{const __shellFacts=${JSON.stringify(facts)};${script}}`;
  }

  const windows = new WindowList(app, { content, messages, preload });
  app.useWindows(windows);
  return {
    app,
    windows,
    messages,
    dialogs: createDialogs(boxes, windows, app),
    clipboard: createClipboard(() => windows.anyPage()),
    images,
    secrets: createSecrets(options.name, tested ? testedEntry : undefined),
    schemes: content,
  };
};

function hasDisplay(): boolean {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  return process.platform !== 'linux' || Boolean(DISPLAY || WAYLAND_DISPLAY);
}

function nativeBoxes(launcher?: string): Boxes {
  if (process.platform === 'darwin') return macBoxes;
  return process.platform === 'win32' ? windowsBoxes(launcher) : linuxBoxes;
}

function createDialogs(boxes: Boxes, windows: WindowList, app: Application): ShellDialogs {
  return {
    showErrorBox: (title, text) => boxes.error(title, text),
    async showMessageBox({ window, ...options }) {
      await app.whenBoxesAreSeen();
      return windows.blockedWhile(window, () => boxes.message(options));
    },
    openFile: ({ window, ...options }) =>
      windows.blockedWhile(window, () => boxes.openFile(options)),
    async saveFile({ window, ...options }) {
      const file = await windows.blockedWhile(window, () => boxes.saveFile(options));
      return file && withEnding(file, options.filters);
    },
    async openOutside(url) {
      if (!URL.canParse(url) || !OUTSIDE.has(new URL(url).protocol)) return false;
      return boxes.openOutside(new URL(url).href);
    },
  };
}
