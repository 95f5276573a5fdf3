import path from 'node:path';
import type { Boxes } from './box';
import { launch, run } from './run';

/** The script is always the same text; what the user sees reaches it as its arguments. */
async function ask(script: string, args: string[]): Promise<string | undefined> {
  const finished = await run('osascript', ['-e', script, ...args]);
  return finished?.code === 0 ? finished.output : undefined;
}

const MESSAGE = `on run argv
  set labels to items 4 thru -1 of argv
  if (count of labels) > 3 then
    set picked to choose from list labels with title (item 1 of argv) with prompt (item 2 of argv)
    if picked is false then return ""
    return item 1 of picked
  end if
  try
    tell application "System Events" to activate
  end try
  if item 3 of argv is "stop" then
    set answer to display dialog (item 2 of argv) with title (item 1 of argv) buttons labels default button 1 with icon stop
  else
    set answer to display dialog (item 2 of argv) with title (item 1 of argv) buttons labels default button 1 with icon note
  end if
  return button returned of answer
end run`;

const OPEN = `on run argv
  if (count of argv) > 1 then
    return POSIX path of (choose file with prompt (item 1 of argv) of type (items 2 thru -1 of argv))
  end if
  return POSIX path of (choose file with prompt (item 1 of argv))
end run`;

const SAVE = `on run argv
  return POSIX path of (choose file name with prompt (item 1 of argv) default name (item 2 of argv))
end run`;

export const macBoxes: Boxes = {
  async error(title, text) {
    await ask(MESSAGE, [title, text, 'stop', '确定']);
  },
  async message({ type, title, message, detail, buttons = ['确定'], cancelId }) {
    const text = detail ? `${message}\n\n${detail}` : message;
    const pressed = await ask(MESSAGE, [
      title,
      text,
      type === 'error' ? 'stop' : 'note',
      ...buttons,
    ]);
    const index = pressed === undefined ? -1 : buttons.indexOf(pressed);
    return index < 0 ? (cancelId ?? buttons.length - 1) : index;
  },
  openFile: ({ title, filters = [] }) =>
    ask(OPEN, [title, ...filters.flatMap((filter) => filter.extensions)]),
  saveFile: ({ title, defaultPath = '' }) => ask(SAVE, [title, path.basename(defaultPath)]),
  openOutside: (url) => launch('open', [url]),
};
