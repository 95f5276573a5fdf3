import type { HandlersOf } from '../lib/handlersOf';
import type { Updater } from './updater';

export const updaterHandlers = (updater: Updater): HandlersOf<'updater'> => ({
  check: updater.checkForUpdatesManually,
  download: updater.downloadUpdate,
  install: updater.quitAndInstall,
  openDownload: updater.openDownloadUrl,
});
