/*
 * Lets the user choose a file and then exports, imports or opens a database with it. The box
 * always comes first and the work starts only with a chosen path; a closed box is an answer of its
 * own, not an error.
 */
import type { ChooseDataPathAnswer, PersonFileAnswer } from '@vondrel/bridge';
import type { FileBoxOptions, Shell } from '@vondrel/shell';
import {
  exportPersons,
  exportPersonsPlain,
  importPersons,
  personFileKeys,
  setDataPath,
} from '../db';
import { messageOf } from './answers';

const TEXT_FILE = { name: '文本文件', extensions: ['txt'] };
const CSV_FILE = { name: 'CSV 文本', extensions: ['csv'] };
const DATABASE_FILE = { name: 'SQLite 数据库', extensions: ['db', 'sqlite', 'sqlite3'] };

/** The operations on persons and database files that begin with a file box. */
export function personFileHandlers({ dialogs, windows }: Pick<Shell, 'dialogs' | 'windows'>) {
  // The focused window is looked up when the box opens, not when the handlers are made.
  const save = (options: FileBoxOptions) =>
    dialogs.saveFile({ ...options, window: windows.focused() });
  const open = (options: FileBoxOptions) =>
    dialogs.openFile({ ...options, window: windows.focused() });

  return {
    exportData: async () => {
      // Without keys there is nothing to choose a file for.
      personFileKeys();
      const filePath = await save({
        title: '导出命盘数据',
        defaultPath: 'tarnel_data_export.txt',
        filters: [TEXT_FILE],
      });
      // If the export throws, the request is rejected; only `chooseDataPath` turns failures into
      // an answer.
      return counted(filePath, exportPersons);
    },
    // Needs no keys, so the box opens without the check that the other export makes.
    exportDataPlain: async () => {
      const filePath = await save({
        title: '导出全部命盘（文本格式）',
        defaultPath: 'tarnel_export.csv',
        filters: [CSV_FILE, TEXT_FILE],
      });
      return counted(filePath, exportPersonsPlain);
    },
    importData: async () => {
      // Throws before the box opens, so nobody picks a file in vain.
      personFileKeys();
      return counted(await open({ title: '导入命盘数据', filters: [TEXT_FILE] }), importPersons);
    },
    chooseDataPath: async (): Promise<ChooseDataPathAnswer> => {
      const chosen = await open({
        title: '选择命盘数据库文件（旧版 tarnel 的原库文件即可，文件名不限）',
        filters: [DATABASE_FILE],
      });
      if (!chosen) return { canceled: true };
      try {
        // A file that can't be used gives `ok: false` with the message, which the page can tell
        // from a closed box.
        return { canceled: false, ok: true, path: setDataPath(chosen) };
      } catch (failure) {
        return { canceled: false, ok: false, error: messageOf(failure) };
      }
    },
  };
}

/**
 * Runs the work on the chosen file and reports its number: a path and 12 persons give `count: 12`.
 * Without a path the work isn't called.
 */
function counted(
  filePath: string | undefined,
  work: (filePath: string) => number,
): PersonFileAnswer {
  if (!filePath) return { canceled: true };
  return { canceled: false, count: work(filePath), filePath };
}
