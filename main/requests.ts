/*
 * Gathers the handler groups of the feature modules into one table and binds it to the shell's
 * messages, in two stages. The log group comes first and needs no open database; start.ts binds
 * the rest once initDb has run. Some groups are ready-made objects, while others are built here
 * from the shell, the floating windows or the updater, which must therefore exist beforehand. The
 * logic of nearly every request lies in its own module, so adding a request usually means changing
 * a group there.
 */
import { SHARE_WEBSITE_URL } from '@vondrel/bridge';
import type { Shell, ShellMessages } from '@vondrel/shell';
import { accountHandlers, cryptoHandlers } from './account/handlers';
import { settingHandlers } from './agreed/settingHandlers';
import { fortuneHandlers } from './ai/fortune';
import { aiConfigHandlers, aiHandlers, byokHandlers } from './ai/handlers';
import { materialsHandlers } from './ai/materials/handlers';
import { bindHandlers } from './bind';
import { captureHandlers } from './capture/capture';
import { communityHandlers } from './community/handlers';
import { changeHandlers } from './db/changes';
import { brightnessHandlers } from './db/dao/brightness';
import { caseCategoryHandlers } from './db/dao/caseCategories';
import { liuYaoCaseHandlers, qimenCaseHandlers } from './db/dao/cases';
import { chatHandlers } from './db/dao/chats';
import { customSkillHandlers } from './db/dao/customSkills';
import { groupHandlers } from './db/dao/groups';
import { kbHandlers } from './db/dao/knowledge';
import { noteHandlers } from './db/dao/notes';
import { personHandlers } from './db/dao/persons';
import { snapshotHandlers } from './db/dao/snapshots';
import { studyNoteHandlers } from './db/dao/studyNotes';
import { dataPathHandlers } from './db/dataPathHandlers';
import { examHandlers } from './exams/handlers';
import { exportHandlers } from './export/handlers';
import { keptHandlers } from './kept/handlers';
import { migrateHandlers, personFileHandlers } from './legacy/handlers';
import type { AllHandlers } from './lib/handlersOf';
import { logHandlers } from './log/handlers';
import { messageHandlers } from './messages/handlers';
import { currentApiEnv } from './online/environment';
import { onlineHandlers } from './online/handlers';
import { packHandlers } from './packs/handlers';
import { syncHandlers } from './sync/handlers';
import { tipsHandlers } from './tips/tips';
import { trackHandlers } from './track/track';
import { updaterHandlers } from './updater/handlers';
import type { Updater } from './updater/updater';
import { tellArchiveNews } from './windows/archiveNews';
import type { Floats } from './windows/floats';
import { windowHandlers } from './windows/handlers';

/** Bound before the database opens, so that pages and start-up share one log from the beginning. */
export function registerLoggerIpc(messages: ShellMessages): void {
  // getAllSettings is passed on without being called, because at this point there is no open
  // database to read settings from.
  bindHandlers(messages, { log: logHandlers(settingHandlers.getAllSettings) });
}

/** Binds everything else that `desk` offers. Called once, with the database open. */
export function registerIpc(shell: Shell, floats: Floats, updater: Updater): void {
  const { app, clipboard, messages } = shell;
  // saveImage is offered under `util`, so it is separated here from the operations that stay under
  // `capture`.
  const { saveImage, ...capture } = captureHandlers(shell, SHARE_WEBSITE_URL);

  // With this type, a declared operation without a handler is a compile error.
  const handlers: Omit<AllHandlers, 'log'> = {
    app: {
      // Wrapped in a function, so the property is read when a page asks, whereas currentApiEnv
      // below is already a function and is bound directly.
      getVersion: () => app.version,
      isPackaged: () => app.packaged,
      currentApiEnv,
    },
    window: windowHandlers(shell, floats),
    capture,
    util: { saveImage },
    export: exportHandlers(shell),
    track: trackHandlers,
    updater: updaterHandlers(updater),
    clipboard: {
      writeText: async (text) => {
        // A missing text clears to an empty string instead of being written as 'undefined' or
        // 'null'. A failed write rejects the request, so a page never gets ok false from here.
        await clipboard.writeText(String(text ?? ''));
        return { ok: true };
      },
    },
    db: {
      ...changeHandlers,
      ...groupHandlers,
      ...personHandlers,
      ...noteHandlers,
      ...settingHandlers,
      ...brightnessHandlers,
      ...snapshotHandlers,
      ...personFileHandlers(shell),
      ...dataPathHandlers(shell),
    },
    kept: keptHandlers(shell),
    kb: kbHandlers,
    pack: packHandlers(shell),
    study: studyNoteHandlers,
    ai: aiHandlers,
    aiConfig: aiConfigHandlers,
    byok: byokHandlers,
    fortune: fortuneHandlers,
    materials: materialsHandlers(shell),
    chatHistory: chatHandlers,
    customSkill: customSkillHandlers,
    liuyao: liuYaoCaseHandlers,
    qimen: qimenCaseHandlers,
    caseCategory: caseCategoryHandlers,
    crypto: cryptoHandlers,
    auth: { ...accountHandlers(shell), ...syncHandlers },
    tips: tipsHandlers,
    message: messageHandlers(shell),
    profile: onlineHandlers('profile'),
    pay: onlineHandlers('pay'),
    community: communityHandlers(shell),
    exam: examHandlers,
    migrate: migrateHandlers,
  };
  // `db` and `auth` are merged from several groups by spreading. If two of them had an operation
  // of the same name, the later one would silently replace the earlier, and the type would still
  // be satisfied, so names must stay distinct across these groups. start.ts creates the main
  // window after this call, so its page finds the handlers in place.
  bindHandlers(messages, handlers);
  tellArchiveNews(shell.windows);
}
