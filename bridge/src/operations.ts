/*
 * Declares the calls between the pages and the main process, grouped by subject. Each entry gives
 * the arguments a page passes and the answer it gets; a third type, with a function, is there
 * where the arguments travel in another shape. So `copyImage` packs two arguments into one object,
 * `bulkSet` moves `system` to the end, and `log.write` turns its message into text. Handlers are
 * typed by what is sent, not by what the page passes. Events run the other way and carry a single
 * payload. Group and member names form the event names, such as `window.onMergeTab`, so renaming a
 * member changes its channel too.
 */
import type { LocalUser } from './account';
import { event, message, request } from './declare';
import type { CaptureRequest, CapturedImage, PageRect } from './images';
import type {
  AddGroupAnswer,
  CaseCategoryCounts,
  CaseCategoryRow,
  CaseSystem,
  ChatSummary,
  ChooseDataPathAnswer,
  CustomSkillRow,
  DataPathAnswer,
  KbEntryInput,
  KbEntryQuery,
  KbEntryRow,
  KbFolderRow,
  LiuYaoCaseBrief,
  LiuYaoCaseInput,
  LiuYaoCaseRow,
  LogLevel,
  MiaoWangInput,
  MiaoWangRow,
  MigrationReport,
  MingpanTagRow,
  NoteCountRow,
  NoteRow,
  PanSummaryRow,
  PanType,
  PersonChange,
  PersonFileAnswer,
  PersonGroupRow,
  PersonRecord,
  PersonRow,
  PersonStatRow,
  QimenCaseBrief,
  QimenCaseInput,
  QimenCaseRow,
  ResetDataPathAnswer,
  ShushuId,
  SkillCategory,
  SnapshotRow,
  StudyChatListRow,
  StudyChatMsgRow,
  StudyChatRow,
  StudyNoteRow,
} from './records';
import type { OkResult, SaveResult } from './results';
import type {
  FloatMergePayload,
  FloatOptions,
  FloatPayload,
  FloatSettingChange,
  MergedTab,
  TabbarRect,
} from './windows';

/** A single row that may be missing; pages treat null and no value alike. */
type Maybe<Row> = Row | null | undefined;
/**
 * For text arguments that are also marked with `?`: a page may leave them out or pass null, and a
 * handler has to expect undefined as well as null. An empty text is a value of its own and must
 * not be folded into these two: as the `category` of `liuyao.listCases`, null or nothing lists
 * every case, but '' lists only the uncategorised ones. A check such as `if (!category)` would mix
 * them up.
 */
type Optional = string | null;

/** Everything that `desk` offers: its types, the object itself and the handlers follow from here. */
export const operations = {
  app: {
    getVersion: request<[], string>(),
    isPackaged: request<[], boolean>(),
  },
  window: {
    /** Back to the size in which the chart board has its full scale. */
    restoreSize: request<[], void>(),
    createFloat: request<[opts: FloatOptions], OkResult>(),
    closeFloat: request<[floatId: string], OkResult>(),
    /** Handed out once; a reloaded page finds none. */
    getFloatPayload: request<[], OkResult<{ payload?: FloatPayload }>>(),
    onFloatClosed: event<string>(),
    reportTabRect: message<[rect: TabbarRect | null]>(),
    getMainTabRect: request<[], OkResult<{ rect: TabbarRect | null }>>(),
    mergeHover: message<[screenX: number | null]>(),
    moveFloatTo: message<[x: number, y: number]>(),
    mergeTab: request<[payload: FloatMergePayload], OkResult>(),
    onMergeTab: event<MergedTab>(),
    /** The dragged tab's place in the main window's page; null when the drag has left. */
    onMergeHover: event<number | null>(),
    broadcastSetting: message<[change: FloatSettingChange]>(),
    onSettingChanged: event<FloatSettingChange>(),
  },
  capture: {
    save: request<[opts: CaptureRequest], SaveResult>(),
    capture: request<[opts: PageRect], OkResult<CapturedImage>>(),
    saveData: request<[dataUrl: string, namePrefix?: string], SaveResult>(),
    copyImage: request<
      [dataUrl: string, website?: string],
      OkResult,
      [image: { dataUrl: string; website?: string }]
    >((dataUrl, website) => [{ dataUrl, website }]),
  },
  db: {
    listGroups: request<[], PersonGroupRow[]>(),
    addGroup: request<[name: string], AddGroupAnswer>(),
    renameGroup: request<[id: number, name: string], OkResult>(),
    deleteGroup: request<[id: number], void>(),
    reorderGroups: request<[ids: number[]], void>(),
    listPersons: request<[groupId?: number | null], PersonRow[]>(),
    getPerson: request<[uid: string], Maybe<PersonRow>>(),
    addPerson: request<[input: PersonRecord], PersonRow>(),
    updatePerson: request<[uid: string, input: PersonChange], void>(),
    updatePersonBazi: request<[uid: string, bazi: string], void>(),
    deletePerson: request<[uid: string], void>(),
    upsertPersonStat: request<[uid: string, mingDizhi: string, ziweiDizhi: string], void>(),
    listPersonStats: request<[], PersonStatRow[]>(),
    deletePersonStat: request<[uid: string], void>(),
    listNotes: request<[personUid: string], NoteRow[]>(),
    saveNote: request<[personUid: string, note: string, noteId?: number | null], Maybe<NoteRow>>(),
    deleteNote: request<[noteId: number], void>(),
    listNoteCounts: request<[], NoteCountRow[]>(),
    getSetting: request<[key: string], Maybe<string>>(),
    setSetting: request<[key: string, value: string], void>(),
    getAllSettings: request<[], Record<string, string>>(),
    getMiaoWangTable: request<[], MiaoWangRow[]>(),
    upsertMiaoWangRow: request<[row: MiaoWangInput], void>(),
    touchSnapshot: request<[personUid: string, shushuId: ShushuId, panType: PanType], void>(),
    listSnapshots: request<[limit?: number], SnapshotRow[]>(),
    exportData: request<[], PersonFileAnswer>(),
    exportDataPlain: request<[], PersonFileAnswer>(),
    importData: request<[], PersonFileAnswer>(),
    getDataPath: request<[], DataPathAnswer>(),
    chooseDataPath: request<[], ChooseDataPathAnswer>(),
    resetDataPath: request<[], ResetDataPathAnswer>(),
  },
  kb: {
    saveEntry: request<[input: KbEntryInput], KbEntryRow>(),
    getEntry: request<[id: string], KbEntryRow | null>(),
    listEntries: request<[q?: KbEntryQuery], KbEntryRow[]>(),
    listNotes: request<[folderId?: number | null], KbEntryRow[]>(),
    deleteEntry: request<[id: string], void>(),
    listFolders: request<[], KbFolderRow[]>(),
    addFolder: request<[name: string, parentId?: number], KbFolderRow>(),
    renameFolder: request<[id: number, name: string], void>(),
    deleteFolder: request<[id: number], void>(),
    assignEntryToFolder: request<[entryId: string, folderId: number], void>(),
    removeEntryFromFolder: request<[entryId: string, folderId: number], void>(),
    addMingpanTag: request<
      [personUid: string, tag: string, kind?: string, source?: string],
      MingpanTagRow | null
    >(),
    listMingpanTags: request<[personUid: string], MingpanTagRow[]>(),
    deleteMingpanTag: request<[id: number], void>(),
    upsertPanSummary: request<[personUid: string, summary: string, keywords?: string], void>(),
    getPanSummary: request<[personUid: string], PanSummaryRow | null>(),
    searchPanSummaries: request<[keyword: string], PanSummaryRow[]>(),
  },
  study: {
    addNote: request<[personUid: string, content: string, lessonId?: Optional], StudyNoteRow>(),
    listNotes: request<[personUid?: Optional], StudyNoteRow[]>(),
    deleteNote: request<[id: number], void>(),
  },
  chatHistory: {
    create: request<[scene: string, title?: Optional], StudyChatRow>(),
    /** Any `role` but "assistant" counts as the user's. */
    saveMsg: request<
      [chatId: number, role: string, content: string, refChart?: unknown, isErr?: unknown],
      StudyChatMsgRow
    >(),
    rename: request<[chatId: number, title: string], void>(),
    setCase: request<[chatId: number, caseJson: string | null], void>(),
    setRecordNo: request<[chatId: number, recordNo: string], void>(),
    list: request<[limit?: number | null, scenePrefix?: Optional], StudyChatListRow[]>(),
    get: request<[chatId: number], StudyChatRow | null>(),
    load: request<[chatId: number], StudyChatMsgRow[]>(),
    delete: request<[chatId: number], void>(),
    getSummary: request<[chatId: number], ChatSummary | null>(),
    saveSummary: request<
      [chatId: number, text: string, upToMsgId: number, tokens: number],
      ChatSummary | null
    >(),
    clearSummary: request<[chatId: number], void>(),
  },
  customSkill: {
    list: request<[], CustomSkillRow[]>(),
    get: request<[id: number], CustomSkillRow | null>(),
    create: request<
      [name: string, subtitle: string, category: SkillCategory, content: string],
      CustomSkillRow
    >(),
    update: request<
      [id: number, name: string, subtitle: string, category: SkillCategory, content: string],
      CustomSkillRow | null
    >(),
    remove: request<[id: number], void>(),
  },
  clipboard: {
    writeText: request<[text?: Optional], OkResult>(),
  },
  liuyao: {
    /** Without a category every case; the empty text asks for the uncategorised ones. */
    listCases: request<
      [keyword?: Optional, category?: Optional, limit?: number],
      LiuYaoCaseBrief[]
    >(),
    getCase: request<[uid: string], Maybe<LiuYaoCaseRow>>(),
    saveCase: request<[input: LiuYaoCaseInput], LiuYaoCaseRow>(),
    deleteCase: request<[uid: string], void>(),
    updateFeedback: request<[uid: string, feedback: string], void>(),
    setCaseCategory: request<[uid: string, name: string], void>(),
  },
  qimen: {
    listCases: request<
      [keyword?: Optional, category?: Optional, limit?: number],
      QimenCaseBrief[]
    >(),
    getCase: request<[uid: string], Maybe<QimenCaseRow>>(),
    saveCase: request<[input: QimenCaseInput], QimenCaseRow>(),
    deleteCase: request<[uid: string], void>(),
    updateFeedback: request<[uid: string, feedback: string], void>(),
    setCaseCategory: request<[uid: string, name: string], void>(),
  },
  caseCategory: {
    list: request<[scope?: string], CaseCategoryRow[]>(),
    counts: request<[scope?: string], CaseCategoryCounts>(),
    add: request<[name: string, scope?: string], CaseCategoryRow>(),
    /** The same as `add`. */
    save: request<[name: string, scope?: string], CaseCategoryRow>(),
    rename: request<[id: number, name: string], void>(),
    remove: request<[id: number, reassignTo?: Optional], void>(),
    reorder: request<[ids: number[]], void>(),
    bulkSet: request<
      [system: CaseSystem, uids: string[], name: string],
      void,
      [uids: string[], name: string, system: CaseSystem]
    >((system, uids, name) => [uids, name, system]),
  },
  crypto: {
    encrypt: request<[plaintext: string], string>(),
    /** Fails when the payload does not verify. */
    decrypt: request<[payload: string], string>(),
  },
  auth: {
    readLocal: request<[], LocalUser | null>(),
  },
  util: {
    saveImage: request<[payload: { dataUrl: string; defaultName?: string }], SaveResult>(),
  },
  migrate: {
    findLegacy: request<[], string | null>(),
    run: request<[dbPath: string], MigrationReport>(),
  },
  log: {
    write: message<[level: LogLevel, msg: unknown], [level: LogLevel, msg: string]>(
      (level, msg) => [level, String(msg)],
    ),
    setEnabled: request<[v: unknown], true>(),
    /** The diagnostics report; each field of `extra` becomes a line of it. */
    exportInfo: request<[extra?: Record<string, string>], string>(),
  },
};
