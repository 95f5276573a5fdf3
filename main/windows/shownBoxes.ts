import { shownInTraditional } from '@vondrel/bridge/chinese';
import type { FileBoxOptions, Shell } from '@vondrel/shell';
import { getSetting } from '../db/dao/settings';

function isTraditional(): boolean {
  try {
    return getSetting('app.complex') === '1';
  } catch {
    // The database isn't open, or not the one of the page that asks.
    return false;
  }
}

type Shown = (text: string, names?: readonly string[]) => string;

/**
 * Returns a function for texts that are used outside the pages. It gives them the characters in
 * which the pages show them; `names` are the names of persons in a text.
 */
export const shownTexts = (): Shown => (isTraditional() ? shownInTraditional : (text) => text);

export const asShown: Shown = (text, names) => shownTexts()(text, names);

/** The same shell, whose boxes show their texts like the pages. */
export function withShownBoxes(shell: Shell): Shell {
  const { dialogs } = shell;
  const shownFileBox = ({ title, filters, ...options }: FileBoxOptions): FileBoxOptions => ({
    ...options,
    title: asShown(title),
    ...(filters && { filters: filters.map((each) => ({ ...each, name: asShown(each.name) })) }),
  });
  return {
    ...shell,
    dialogs: {
      ...dialogs,
      showErrorBox: (title, text) => dialogs.showErrorBox(asShown(title), asShown(text)),
      showMessageBox: ({ title, message, detail, buttons, ...options }) =>
        dialogs.showMessageBox({
          ...options,
          title: asShown(title),
          message: asShown(message),
          ...(detail && { detail: asShown(detail) }),
          ...(buttons && { buttons: buttons.map((button) => asShown(button)) }),
        }),
      openFile: (options) => dialogs.openFile(shownFileBox(options)),
      saveFile: (options) => dialogs.saveFile(shownFileBox(options)),
    },
  };
}
