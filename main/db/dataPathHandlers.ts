import type {
  ArchivePermissions,
  ChooseDataPathAnswer,
  ResetDataPathAnswer,
} from '@vondrel/bridge';
import type { Shell } from '@vondrel/shell';
import { allowPermissions, holdBackPermissions, sealPermissions } from '../ai/permissions';
import { messageOf } from '../registry/answers';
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
        sealPermissions();
        let permissions: ArchivePermissions | undefined;
        const path = setDataPath(chosen, () => {
          permissions = holdBackPermissions();
        });
        return { canceled: false, ok: true, path, ...(permissions && { permissions }) };
      } catch (failure) {
        return { canceled: false, ok: false, error: messageOf(failure) };
      }
    },
    allowPermissions,
    resetDataPath: (): ResetDataPathAnswer => {
      try {
        sealPermissions();
        return { ok: true, path: resetDataPath() };
      } catch (failure) {
        return { ok: false, path: '', error: messageOf(failure) };
      }
    },
  };
}
