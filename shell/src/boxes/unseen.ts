import type { Boxes } from './box';

/** For a computer without a display: texts are printed, and every box counts as closed. */
export const unseenBoxes: Boxes = {
  async error(title, text) {
    console.error(`${title}\n${text}`);
  },
  async message({ title, message, detail, buttons = [''], cancelId }) {
    console.error([title, message, detail].filter(Boolean).join('\n'));
    return cancelId ?? buttons.length - 1;
  },
  openFile: async () => undefined,
  saveFile: async () => undefined,
  openOutside: async () => false,
};
