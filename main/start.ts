import type { Shell } from '@vondrel/shell';
import { moveAiConfig, syncMaterialsSoon, takeOverAgreed } from './ai/atStart';
import { dropStoredConsents } from './agreed/consent';
import { leaveArchive } from './db/asLeft';
import { getSetting } from './db/dao/settings';
import { migrateStudyNotesToKb } from './db/dao/studyNotes';
import { findMissingDb, getDbInitNotice, initDb } from './db/dataPath';
import type { MissingDb } from './db/dataPath';
import { inEveryArchive } from './db/opening';
import { setStoreHost } from './lib/host';
import { initLogger, logError, setLogEnabled, shutdownLogger } from './log/logger';
import { currentApiEnv, getApiBase } from './online/environment';
import { handleKbAssetProtocol } from './packs/assetScheme';
import { registerIpc, registerLoggerIpc } from './requests';
import { reportInitFailure } from './startFailure';
import { flushOnQuit } from './track/track';
import { verifyPendingInstall } from './updater/pendingInstall';
import { isTried } from './updater/tried';
import { initUpdater } from './updater/updater';
import type { Updater } from './updater/updater';
import { createFloats } from './windows/floats';
import type { Floats } from './windows/floats';
import { createWindow } from './windows/mainWindow';
import { withShownBoxes } from './windows/shownBoxes';
import { noteWindowColor } from './windows/windowColor';

/** The box about a silent browser comes much later, and a new version should be there by then. */
const SILENT_MS = 10_000;

/** Runs the application; the shell may still be starting. */
export async function start(started: Shell): Promise<void> {
  const shell = withShownBoxes(started);
  // Also on macOS, because there is no icon in the Dock to open a window again.
  shell.app.onWindowAllClosed(() => shell.app.quit());
  shell.app.onQuit(() => {
    flushOnQuit();
    shutdownLogger();
    leaveArchive();
  });
  try {
    // Opens the data while the browser is still starting.
    await shell.app.whenAlone();
    await run(shell);
  } catch (error) {
    await reportInitFailure(error, (title, text) => shell.app.fail(title, text));
  }
}

async function run(shell: Shell): Promise<void> {
  setStoreHost(shell);
  initLogger();
  registerLoggerIpc(shell.messages);
  process.on('uncaughtException', (error) => logError('[uncaughtException]', error));
  process.on('unhandledRejection', (reason) => logError('[unhandledRejection]', reason));

  const floats = createFloats(shell);
  const updater = initUpdater(shell);
  const missing = findMissingDb();
  if (missing && !(await agreesToDefault(shell, missing))) return shell.app.quit();
  await openData(shell, floats, updater, missing !== undefined);
  logApiEnv(shell);

  // A newer version may know how to start a browser that never answers.
  const silence = new Promise((resolve) => setTimeout(resolve, SILENT_MS).unref());
  await Promise.race([shell.app.whenReady(), silence]);
  updater.startAutoCheck();
  await shell.app.whenReady();
  syncMaterialsSoon();
  const window = createWindow(shell, isTried ? goBack : undefined);
  const stopWaiting = window.onStarted(() => {
    stopWaiting();
    updater.noteWindow();
    void noteWindowColor(window);
    // The page has not heard of an update that was found before it.
    if (updater.hasFound()) updater.startAutoCheck(0);
    // Only now, because an earlier box would be behind the window. The next start installs an update
    // that this one has downloaded.
    if (!updater.hasBrought()) verifyPendingInstall(shell);
  });
  shell.app.onActivate(() => activate(shell, floats));

  /** Ends this version, because its page has failed. The older one that started it takes over. */
  function goBack(title: string, text: string): void {
    shutdownLogger();
    leaveArchive();
    void shell.app.fail(title, text);
  }
}

/** Asks whether to use the default database, because the one that was in use is missing. */
async function agreesToDefault({ dialogs }: Shell, { path, isOwn }: MissingDb): Promise<boolean> {
  const answer = await dialogs.showMessageBox({
    type: 'warning',
    title: '找不到数据库',
    message: '上次使用的数据库文件不在原处，可能是硬盘没有接上，或文件被移走、改名了',
    detail: [
      path,
      '',
      '要打开原来的数据，请退出应用，接上硬盘或把文件放回原处，然后重新启动。',
      isOwn
        ? '也可以先使用旧版 tarnel 的数据库，没有的话就新建一个空的。'
        : '也可以先使用默认位置的数据库。原来的数据不受影响：文件回到原处后，下次启动会重新打开它；这期间录入的数据留在默认位置。',
      '文件若已搬到别处，请在「设置 → 通用 → 命盘存储库」里点「选择库文件…」打开它；若不再使用，请点「恢复默认」。以后就不再询问。',
    ].join('\n'),
    buttons: ['使用默认位置', '退出'],
    cancelId: 1,
  });
  return answer === 0;
}

/** Opens the database and binds the requests of the pages. */
async function openData(
  shell: Shell,
  floats: Floats,
  updater: Updater,
  isAtDefault: boolean,
): Promise<void> {
  const dbPath = initDb(isAtDefault);
  const notice = getDbInitNotice();
  if (notice) await shell.dialogs.showMessageBox({ type: 'warning', ...notice });
  // Otherwise the user's own archive is away; its turn comes when it is back.
  if (!isAtDefault) takeOverAgreed();
  inEveryArchive(dropStoredConsents);
  registerIpc(shell, floats, updater);
  handleKbAssetProtocol(shell.schemes);
  setLogEnabled(getSetting('app.log.enabled') === '1');
  moveStudyNotes();
  moveAiConfig();
  console.log(`[main] 数据库已初始化: ${dbPath}`);
}

/** Logged so that support can see which service the application has used. */
function logApiEnv({ app }: Shell): void {
  const env = currentApiEnv();
  let note = env === 'prod' ? '' : '（开发模式）';
  if (app.packaged) note = '（打包版固定线上，忽略设置与环境变量）';
  console.log(`[main] 接口环境: ${env} → ${getApiBase() || '未接入'}${note}`);
}

function moveStudyNotes(): void {
  try {
    const moved = migrateStudyNotesToKb();
    if (moved > 0) console.log(`[main] 已迁移 ${moved} 条研习笔记到知识库个人笔记`);
  } catch (error) {
    console.error('[main] 研习笔记迁移失败(忽略):', error);
  }
}

/** Runs when the user starts the application a second time. */
function activate(shell: Shell, floats: Floats): void {
  const main = floats.getMainWindow();
  if (main) {
    if (main.isMinimized()) main.restore();
    main.focus();
    return;
  }
  createWindow(shell);
}
