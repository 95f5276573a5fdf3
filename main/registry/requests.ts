/*
 * Maps the request names of `desk` to functions of the database module and to a few services of
 * the shell, and hands the whole table to bindHandlers in one call. Many entries pass a store
 * function on as it is, so its parameters and its result are those of the request. The wrapped
 * ones adapt what crosses between page and store: they fill in omitted arguments, turn undefined
 * into null, or turn an exception into an answer. No state is kept here between requests.
 */
import type { Shell } from '@vondrel/shell';
import { captureHandlers } from '../capture/capture';
import * as store from '../db';
import { SITE_LINK } from '../product';
import { MAIN_WINDOW_SIZE } from '../windows/mainWindow';
import { messageOf, okResult } from './answers';
import { bindHandlers } from './bind';
import { personFileHandlers } from './personFiles';

/**
 * Binds every request of `desk` but those of the log and of the floating windows. Called once,
 * with the database open.
 */
export function registerIpc(shell: Shell): void {
  const { app, clipboard, messages } = shell;
  // The rest pattern takes saveImage out of the capture group, because it is bound under `util`
  // below. Left in, it would be offered under both names.
  const { saveImage, ...capture } = captureHandlers(shell, SITE_LINK);

  bindHandlers(messages, {
    app: {
      // A function, so the value is read from `app` at each request and not once at binding.
      getVersion: () => app.version,
      isPackaged: () => app.packaged,
    },
    window: {
      restoreSize: {
        // The request can arrive without a window, and then the optional call does nothing.
        fromPage: ({ window }) => window?.setSize(MAIN_WINDOW_SIZE.width, MAIN_WINDOW_SIZE.height),
      },
    },
    capture,
    db: {
      listGroups: store.listGroups,
      // The store call is handed over as a callback and not run here, which leaves okResult in
      // control of an exception from it. The callback returns the fields of the answer.
      addGroup: (name) => okResult(() => ({ group: store.addGroup(name) })),
      renameGroup: (id, name) =>
        okResult(() => {
          // There is nothing to report after a rename, so the callback returns an empty object and
          // the answer has no fields of its own.
          store.renameGroup(id, name);
          return {};
        }),
      deleteGroup: store.deleteGroup,
      reorderGroups: store.reorderGroups,
      listPersons: store.listPersons,
      getPerson: store.getPerson,
      addPerson: store.addPerson,
      updatePerson: store.updatePerson,
      updatePersonBazi: store.updatePersonBazi,
      deletePerson: store.deletePerson,
      upsertPersonStat: store.upsertPersonStat,
      listPersonStats: store.listPersonStats,
      deletePersonStat: store.deletePersonStat,
      listNotes: store.listNotes,
      saveNote: store.saveNote,
      deleteNote: store.deleteNote,
      listNoteCounts: store.listNoteCounts,
      getSetting: store.getSetting,
      setSetting: store.setSetting,
      getAllSettings: store.getAllSettings,
      getMiaoWangTable: store.getMiaoWangTable,
      upsertMiaoWangRow: store.upsertMiaoWangRow,
      touchSnapshot: store.touchSnapshot,
      listSnapshots: store.listSnapshots,
      ...personFileHandlers(shell),
      // Both values are looked up at each request, so a page sees a path that has changed since
      // the binding. The entry stands after the spread of personFileHandlers and would win over
      // one of the same name there.
      getDataPath: () => ({
        path: store.getCurrentDbPath(),
        configured: store.isDbPathConfigured(),
      }),
      resetDataPath: () => {
        try {
          // A failure is answered and not thrown. The page finds `path` in both cases, empty after
          // a failure, and must look at `ok` before using it.
          return { ok: true, path: store.resetDataPath() };
        } catch (failure) {
          return { ok: false, path: '', error: messageOf(failure) };
        }
      },
    },
    kb: {
      saveEntry: store.saveKbEntry,
      // Undefined becomes null, so a page has a single value to test for a missing entry. The
      // other lookups below that end in `?? null` do the same.
      getEntry: (id) => store.getKbEntry(id) ?? null,
      listEntries: store.listKbEntries,
      listNotes: store.listKbNotes,
      deleteEntry: store.deleteKbEntry,
      listFolders: store.listKbFolders,
      addFolder: store.addKbFolder,
      renameFolder: store.renameKbFolder,
      deleteFolder: store.deleteKbFolder,
      assignEntryToFolder: store.assignEntryToFolder,
      removeEntryFromFolder: store.removeEntryFromFolder,
      addMingpanTag: (personUid, tag, kind, source) =>
        store.addMingpanTag(personUid, tag, kind, source) ?? null,
      listMingpanTags: store.listMingpanTags,
      deleteMingpanTag: store.deleteMingpanTag,
      upsertPanSummary: store.upsertPanSummary,
      getPanSummary: (personUid) => store.getPanSummary(personUid) ?? null,
      searchPanSummaries: store.searchPanSummaries,
    },
    study: {
      // A note without a lesson is stored with an empty lessonId, not with null or undefined.
      addNote: (personUid, content, lessonId) =>
        store.addStudyNote(personUid, content, lessonId ?? ''),
      listNotes: store.listStudyNotes,
      deleteNote: store.deleteStudyNote,
    },
    chatHistory: {
      create: (scene, title) => store.createStudyChat(scene, title ?? ''),
      // Any role but 'assistant' is stored as 'user', and the two flags become 1 or 0. For
      // example, role 'system' with refChart true and isErr omitted is saved as 'user', 1, 0.
      saveMsg: (chatId, role, content, refChart, isErr) =>
        store.saveStudyChatMsg(
          chatId,
          role === 'assistant' ? 'assistant' : 'user',
          content,
          refChart ? 1 : 0,
          isErr ? 1 : 0,
        ),
      rename: store.renameStudyChat,
      setCase: store.setStudyChatCase,
      setRecordNo: store.setStudyChatRecordNo,
      // The default of 30 applies to null and undefined alone: a limit of 0 is passed on as 0.
      // Without a scenePrefix, undefined goes to the store.
      list: (limit, scenePrefix) => store.listStudyChats(limit ?? 30, scenePrefix),
      get: (chatId) => store.getStudyChat(chatId) ?? null,
      load: store.loadStudyChat,
      delete: store.deleteStudyChat,
      getSummary: store.getChatSummary,
      saveSummary: store.saveChatSummary,
      clearSummary: store.clearChatSummary,
    },
    customSkill: {
      list: store.listCustomSkills,
      get: (id) => store.getCustomSkill(id) ?? null,
      create: store.createCustomSkill,
      update: (id, name, subtitle, category, content) =>
        store.updateCustomSkill(id, name, subtitle, category, content) ?? null,
      remove: store.deleteCustomSkill,
    },
    clipboard: {
      writeText: async (text) => {
        // Null and undefined are written as empty text, and other values as their string form, so
        // 5 becomes '5'. The write is awaited, so ok is answered after it has succeeded; if it
        // fails, the request rejects.
        await clipboard.writeText(String(text ?? ''));
        return { ok: true };
      },
    },
    liuyao: {
      listCases: store.listLiuYaoCases,
      getCase: store.getLiuYaoCase,
      saveCase: store.saveLiuYaoCase,
      deleteCase: store.deleteLiuYaoCase,
      updateFeedback: store.updateLiuYaoFeedback,
      setCaseCategory: store.setLiuYaoCaseCategory,
    },
    qimen: {
      listCases: store.listQimenCases,
      getCase: store.getQimenCase,
      saveCase: store.saveQimenCase,
      deleteCase: store.deleteQimenCase,
      updateFeedback: store.updateQimenFeedback,
      setCaseCategory: store.setQimenCaseCategory,
    },
    caseCategory: {
      list: store.listCaseCategories,
      counts: store.countCasesByCategory,
      add: store.addCaseCategory,
      save: store.addCaseCategory,
      rename: store.renameCaseCategory,
      remove: store.deleteCaseCategory,
      reorder: store.reorderCaseCategories,
      bulkSet: store.bulkSetCaseCategory,
    },
    crypto: {
      encrypt: store.aesGcmEncrypt,
      decrypt: store.aesGcmDecrypt,
    },
    // Nobody can sign in yet.
    auth: { readLocal: () => null },
    util: { saveImage },
    migrate: {
      findLegacy: () => store.findLegacyDbPath() ?? null,
      run: store.migrateLegacy,
    },
  });
}
