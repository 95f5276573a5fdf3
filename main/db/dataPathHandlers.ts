import type { ChooseDataPathAnswer, ResetDataPathAnswer } from '@vondrel/bridge';
import type { Shell } from '@vondrel/shell';
import { messageOf } from '../lib/failures';
import { getCurrentDbPath } from './connection';
import { isDbPathConfigured, resetDataPath, setDataPath } from './dataPath';

const DATABASE_FILE = { name: 'SQLite 数据库', extensions: ['db', 'sqlite', 'sqlite3'] };

export function dataPathHandlers({ dialogs, windows }: Pick<Shell, 'dialogs' | 'windows'>) {
  return {
    getDataPath: () => ({ path: getCurrentDbPath(), configured: isDbPathConfigured() }),
    chooseDataPath: async (): Promise<ChooseDataPathAnswer> => {
      const chosen = await dialogs.openFile({
        title: '选择命盘数据库文件（旧版 tarnel 的原库文件即可，文件名不限）',
        filters: [DATABASE_FILE],
        window: windows.focused(),
      });
      if (!chosen) return { canceled: true };
      try {
        return { canceled: false, ok: true, path: setDataPath(chosen) };
      } catch (failure) {
        return { canceled: false, ok: false, error: messageOf(failure) };
      }
    },
    resetDataPath: (): ResetDataPathAnswer => {
      try {
        return { ok: true, path: resetDataPath() };
      } catch (failure) {
        return { ok: false, path: '', error: messageOf(failure) };
      }
    },
  };
}
