/*
 * Shows boxes on Windows through a launcher or PowerShell, which take the same questions and print
 * the same kind of answer. `outputOf` turns each way of failing into one error. Messages catch it
 * and count as closed, while file dialogs pass it on to the caller.
 */
import path from 'node:path';
import type { FileBoxOptions } from '../api';
import type { Boxes } from './box';
import { powerShell } from './powerShell';
import type { WindowsPrograms } from './powerShell';
import { launch, run } from './run';
import type { Finished } from './run';

const NOT_SHOWN = '无法显示对话框，可能被安全软件拦截了。请在安全软件中允许本应用，然后重试';

const installed = (launcher: string): WindowsPrograms => ({
  message: (title, text, buttons) => run(launcher, ['--box', 'message', title, text, ...buttons]),
  // The order is kind, title, filter, folder, name; the launcher tells them apart by position, so
  // empty values are passed too.
  file: (...question) => run(launcher, ['--box', ...question]),
});

/** An installed build has a launcher that also shows boxes; a checkout uses PowerShell. */
export function windowsBoxes(launcher?: string): Boxes {
  const programs = launcher ? installed(launcher) : powerShell;

  /** Never rejects: a box that could not be shown is written to the log. */
  async function tell(title: string, text: string, buttons: string[]): Promise<number> {
    try {
      return Number(await outputOf(programs.message(title, text, buttons)));
    } catch (failure) {
      console.error(`${title}\n${text}\n`, failure);
      // The same number as for a closed box, so `message` falls back to its cancel button in both
      // cases.
      return -1;
    }
  }

  async function chooseFile(kind: 'open' | 'save', options: FileBoxOptions) {
    const { title, defaultPath = '', filters = [] } = options;
    // Names and patterns alternate, as in `CSV 文本|*.csv|图片|*.jpg;*.png`.
    const filter = filters
      .flatMap(({ name, extensions }) => [name, extensions.map((one) => `*.${one}`).join(';')])
      .join('|');
    // A relative path gives no starting folder; just its last part is used, as the name.
    const folder = path.isAbsolute(defaultPath) ? path.dirname(defaultPath) : '';
    const name = path.basename(defaultPath);
    const chosen = programs.file(kind, title, filter, folder, name);
    // Empty output means that the user chose nothing.
    return (await outputOf(chosen)) || undefined;
  }

  return {
    async error(title, text) {
      await tell(title, text, ['确定']);
    },
    async message({ title, message, detail, buttons = ['确定'], cancelId }) {
      const text = detail ? `${message}\n\n${detail}` : message;
      const pressed = await tell(title, text, buttons);
      return pressed < 0 ? (cancelId ?? buttons.length - 1) : pressed;
    },
    openFile: (options) => chooseFile('open', options),
    saveFile: (options) => chooseFile('save', options),
    openOutside: (url) => launch('rundll32.exe', ['url.dll,FileProtocolHandler', url]),
  };
}

async function outputOf(shown: Promise<Finished | undefined>): Promise<string> {
  // Covers a program that could not be started; the original error is kept as the cause. A missing
  // program or a code other than 0 ends in the throw below.
  const finished = await shown.catch((cause: unknown) => {
    throw new Error(NOT_SHOWN, { cause });
  });
  if (finished?.code === 0) return finished.output;
  throw new Error(NOT_SHOWN);
}
