/*
 * Answers the page's requests about data from outside: finding and copying an older database, and
 * exporting or importing persons as text files. A file operation first opens a dialog over the
 * focused window and then passes the chosen path to `counted`, which does the work or reports that
 * the user canceled. The two operations that need keys check them before the dialog.
 */
import type { PersonFileAnswer } from '@vondrel/bridge';
import type { FileBoxOptions, Shell } from '@vondrel/shell';
import { findLegacyDbPath } from '../db/findLegacy';
import type { HandlersOf } from '../lib/handlersOf';
import { migrateLegacy } from './migrateLegacy';
import { personFileKeys } from './personCipher';
import { exportPersons, exportPersonsPlain, importPersons } from './personFiles';

const TEXT_FILE = { name: '文本文件', extensions: ['txt'] };
const CSV_FILE = { name: 'CSV 文本', extensions: ['csv'] };

/**
 * The page gets null if no older database is found.
 */
export const migrateHandlers: HandlersOf<'migrate'> = {
  findLegacy: () => findLegacyDbPath() ?? null,
  run: migrateLegacy,
};

/** Each operation first asks the user for a file. */
export function personFileHandlers({ dialogs, windows }: Pick<Shell, 'dialogs' | 'windows'>) {
  // The focused window is looked up at each call, so the dialog belongs to the one in use at that
  // moment.
  const save = (options: FileBoxOptions) =>
    dialogs.saveFile({ ...options, window: windows.focused() });

  return {
    exportData: async () => {
      // Throws if no keys are configured, before the user chooses a file in vain.
      personFileKeys();
      const filePath = await save({
        title: '导出命盘数据',
        defaultPath: 'tarnel_data_export.txt',
        filters: [TEXT_FILE],
      });
      return counted(filePath, exportPersons);
    },
    // Plain text needs no keys, so this works without any configured.
    exportDataPlain: async () => {
      const filePath = await save({
        title: '导出全部命盘（文本格式）',
        defaultPath: 'tarnel_export.csv',
        filters: [CSV_FILE, TEXT_FILE],
      });
      return counted(filePath, exportPersonsPlain);
    },
    importData: async () => {
      personFileKeys();
      const filePath = await dialogs.openFile({
        title: '导入命盘数据',
        filters: [TEXT_FILE],
        window: windows.focused(),
      });
      return counted(filePath, importPersons);
    },
  };
}

/**
 * Without a path `work` is not called. Otherwise its result becomes the count, so 3 exported
 * persons give `count: 3` with the path, and an error it throws reaches the caller.
 */
function counted(
  filePath: string | undefined,
  work: (filePath: string) => number,
): PersonFileAnswer {
  if (!filePath) return { canceled: true };
  return { canceled: false, count: work(filePath), filePath };
}
