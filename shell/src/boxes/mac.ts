/*
 * Shows boxes on macOS through AppleScript run by `osascript`, and opens addresses and browser
 * instances with `open`. `ask` keeps two outcomes apart that the callers treat differently: an
 * empty text for a box that was closed, and undefined for one that failed. File dialogs turn the
 * second into an error, while messages print their text to the console.
 */
import path from 'node:path';
import type { Boxes } from './box';
import { launch, run } from './run';

/**
 * The script text never changes; what the user sees is passed as arguments. The script activates
 * itself, because activating any other program needs the user's permission on macOS.
 */
const script = (body: string) => `on run argv
  try
    tell me to activate
  end try
  try
    ${body}
  on error number -128
    return ""
  end try
end run`;

/**
 * `argv` holds title, text and icon, then the button labels from item 4 on. `display dialog` takes
 * at most three buttons, so four or more labels are shown as a list. Both ways return the label,
 * not its index.
 */
const MESSAGE = script(`set labels to items 4 thru -1 of argv
    if (count of labels) > 3 then
      set picked to choose from list labels with title (item 1 of argv) with prompt (item 2 of argv)
      if picked is false then return ""
      return item 1 of picked
    end if
    if item 3 of argv is "stop" then
      set answer to display dialog (item 2 of argv) with title (item 1 of argv) buttons labels default button 1 with icon stop
    else
      set answer to display dialog (item 2 of argv) with title (item 1 of argv) buttons labels default button 1 with icon note
    end if
    return button returned of answer`);

/**
 * `of type` is left out when no extensions follow the title, so that any file can be chosen.
 */
const OPEN = script(`if (count of argv) > 1 then
      return POSIX path of (choose file with prompt (item 1 of argv) of type (items 2 thru -1 of argv))
    end if
    return POSIX path of (choose file with prompt (item 1 of argv))`);

const SAVE = script(
  'return POSIX path of (choose file name with prompt (item 1 of argv) default name (item 2 of argv))',
);

/** Empty if the user closed the box, undefined if it could not be shown. */
async function ask(text: string, args: string[]): Promise<string | undefined> {
  const finished = await run('osascript', ['-e', text, ...args]);
  // The script catches error -128, the user's cancelling, and returns normally. Another exit code
  // therefore means a failure.
  return finished?.code === 0 ? finished.output : undefined;
}

async function chooseFile(text: string, args: string[]): Promise<string | undefined> {
  const chosen = await ask(text, args);
  if (chosen === undefined) throw new Error('无法显示文件对话框：请重新启动应用后再试');
  return chosen || undefined;
}

/** The browser's own pages, such as an empty tab, can't be opened in another instance. */
const isPassedOn = (address: string) => /^(https?|file):/.test(address);

export const macBoxes: Boxes = {
  async error(title, text) {
    if ((await ask(MESSAGE, [title, text, 'stop', '确定'])) === undefined)
      console.error(`${title}\n${text}`);
  },
  async message({ type, title, message, detail, buttons = ['确定'], cancelId }) {
    const text = detail ? `${message}\n\n${detail}` : message;
    const pressed = await ask(MESSAGE, [
      title,
      text,
      type === 'error' ? 'stop' : 'note',
      ...buttons,
    ]);
    if (pressed === undefined) console.error(`${title}\n${text}`);
    // A closed box gives '' and a failed one undefined; neither is expected among the labels, so
    // the index is -1. With ['覆盖', '取消'] and no `cancelId`, the result is then 1.
    const index = buttons.indexOf(pressed ?? '');
    return index < 0 ? (cancelId ?? buttons.length - 1) : index;
  },
  openFile: ({ title, filters = [] }) =>
    chooseFile(OPEN, [title, ...filters.flatMap((filter) => filter.extensions)]),
  // Only the file name is passed on; the folder in `defaultPath` has no effect here.
  saveFile: ({ title, defaultPath = '' }) => chooseFile(SAVE, [title, path.basename(defaultPath)]),
  openOutside: (url) => launch('open', [url]),
  passOn(browser, address) {
    // `open -a` gets the application bundle: '/Applications/A.app/Contents/MacOS/A' becomes
    // '/Applications/A.app'.
    const program = browser.replace(/\/Contents\/MacOS\/[^/]+$/, '');
    // `-n` asks for a new instance even if one is running. What follows `--args` goes to the
    // program itself.
    return launch('open', [
      '-n',
      '-a',
      program,
      ...(isPassedOn(address) ? ['--args', address] : []),
    ]);
  },
};
