/*
 * Shows boxes on Linux by running zenity, or kdialog where zenity is missing, and turns exit code
 * and output into the results that `Boxes` promises. Texts travel as separate program arguments,
 * so they need no shell quoting. Addresses go to xdg-open through `launch`, which doesn't read any
 * output.
 */
import { homedir } from 'node:os';
import path from 'node:path';
import type { FileFilter } from '../api';
import { unicodeLocale } from '../unicodeLocale';
import type { Boxes } from './box';
import { launch, run } from './run';

const DEFAULT_BUTTONS = ['确定'];

/** Runs the first of these programs that is installed. Resolves to undefined if none is. */
async function firstInstalled(...calls: [command: string, args: string[]][]) {
  // The next program is tried only if `run` gave undefined. A box that the user closed has
  // finished, whatever its exit code, so nobody is asked twice.
  for (const [command, args] of calls) {
    const finished = await run(command, args, unicodeLocale());
    if (finished) return { command, ...finished };
  }
  return undefined;
}

/**
 * One argument for each filter, such as `--file-filter=图片 | *.jpg *.png`.
 */
const zenityFilters = (filters: FileFilter[] = []) =>
  filters.map(({ name, extensions }) => `--file-filter=${name} | ${patterns(extensions)}`);
/**
 * All filters share one argument, such as `图片 (*.jpg *.png)|CSV (*.csv)`; without filters it is
 * empty.
 */
const kdialogFilters = (filters: FileFilter[] = []) =>
  filters.map(({ name, extensions }) => `${name} (${patterns(extensions)})`).join('|');
const patterns = (extensions: string[]) => extensions.map((ending) => `*.${ending}`).join(' ');

/**
 * `path.resolve` puts a bare name into the home folder and keeps an absolute path as it is.
 * Without a name, the slash at the end makes the dialog start inside the home folder.
 */
async function chooseFile(save: boolean, title: string, name = '', filters?: FileFilter[]) {
  // Without a folder, the file would be saved where the application was started.
  const start = name ? path.resolve(homedir(), name) : `${homedir()}/`;
  const chosen = await firstInstalled(
    [
      'zenity',
      [
        '--file-selection',
        `--title=${title}`,
        `--filename=${start}`,
        ...(save ? ['--save', '--confirm-overwrite'] : []),
        ...zenityFilters(filters),
      ],
    ],
    [
      'kdialog',
      [
        '--title',
        title,
        save ? '--getsavefilename' : '--getopenfilename',
        start,
        kdialogFilters(filters),
      ],
    ],
  );
  if (!chosen) throw new Error('无法显示文件对话框：请安装 zenity 或 kdialog');
  // Closing the dialog is not an error: a code other than 0, or empty output, means that nothing
  // was chosen.
  return chosen.code === 0 && chosen.output ? chosen.output : undefined;
}

export const linuxBoxes: Boxes = {
  async error(title, text) {
    const shown = await firstInstalled(
      [
        'zenity',
        ['--error', '--no-markup', '--ok-label=确定', `--title=${title}`, `--text=${text}`],
      ],
      ['kdialog', ['--title', title, '--error', text]],
      ['xmessage', ['-center', '-title', title, text]],
    );
    if (!shown) console.error(`${title}\n${text}`);
  },

  async message({ type = 'info', title, message, detail, buttons = DEFAULT_BUTTONS, cancelId }) {
    const text = detail ? `${message}\n\n${detail}` : message;
    // Without `cancelId`, closing counts as the last button: index 2 of three.
    const closed = cancelId ?? buttons.length - 1;
    // Matters for a single button only: `--question` would bring two buttons of its own.
    const kind = type === 'question' ? 'info' : type;
    const shown = await firstInstalled([
      'zenity',
      [
        `--${buttons.length > 1 ? 'question' : kind}`,
        '--no-markup',
        `--title=${title}`,
        `--text=${text}`,
        ...(buttons.length > 1
          ? // Replaces zenity's two buttons with ours. It prints the text of the pressed one.
            ['--switch', ...buttons.map((button) => `--extra-button=${button}`)]
          : [`--ok-label=${buttons[0] ?? '确定'}`]),
      ],
    ]);
    // zenity exits with 1 both for an extra button and for a closed window, so the printed label
    // decides, not the code. If two buttons share a label, the first one's index is returned.
    if (shown)
      return buttons.length > 1 && buttons.includes(shown.output)
        ? buttons.indexOf(shown.output)
        : closed;
    // kdialog can't show buttons of our choice, so the answers are a list.
    const listed = await firstInstalled([
      'kdialog',
      buttons.length > 1
        ? [
            '--title',
            title,
            '--menu',
            text,
            ...buttons.flatMap((button, index) => [String(index), button]),
          ]
        : ['--title', title, type === 'error' || type === 'warning' ? '--sorry' : '--msgbox', text],
    ]);
    if (!listed) console.error(`${title}\n${text}`);
    // The menu keys are the indexes passed above, so output '1' becomes 1. A cancelled menu has
    // another exit code and gives `closed`.
    return buttons.length > 1 && listed?.code === 0 ? Number(listed.output) : closed;
  },

  openFile: ({ title, defaultPath, filters }) => chooseFile(false, title, defaultPath, filters),
  saveFile: ({ title, defaultPath, filters }) => chooseFile(true, title, defaultPath, filters),

  openOutside: (url) => launch('xdg-open', [url]),
};
