/** The store: everything that the rest of the main process and, through it, the pages may call. */
export { aesGcmDecrypt, aesGcmEncrypt } from './appDataCipher';
export { closeDb, getCurrentDbPath, isDbReady } from './connection';
export {
  getDbInitNotice,
  initDb,
  isDbPathConfigured,
  resetDataPath,
  setDataPath,
} from './dataPath';
export * from './dao/caseCategories';
export {
  deleteLiuYaoCase,
  deleteQimenCase,
  getLiuYaoCase,
  getQimenCase,
  listLiuYaoCases,
  listQimenCases,
  saveLiuYaoCase,
  saveQimenCase,
  updateLiuYaoFeedback,
  updateQimenFeedback,
} from './dao/cases';
export * from './dao/customSkills';
export * from './dao/groups';
export {
  deleteKbEntry,
  getKbEntry,
  listKbEntries,
  listKbNotes,
  saveKbEntry,
} from './dao/kbEntries';
export * from './dao/kbFolders';
export * from './dao/miaowang';
export { deleteNote, listNoteCounts, listNotes, saveNote } from './dao/notes';
export * from './dao/panRecords';
export {
  addPerson,
  deletePerson,
  getPerson,
  listPersons,
  updatePerson,
  updatePersonBazi,
} from './dao/persons';
export { deletePersonStat, listPersonStats, upsertPersonStat } from './dao/personStats';
export * from './dao/settings';
export * from './dao/snapshots';
export * from './dao/studyChats';
export * from './dao/studyNotes';
export { setStoreHost } from './host';
export { findLegacyDbPath } from './legacyPath';
export { exportDiagnostics } from './log/diagnostics';
export {
  initLogger,
  logError,
  logFromPage,
  logProblem,
  setLogEnabled,
  shutdownLogger,
} from './log/logger';
export { migrateLegacy } from './migrateLegacy';
export { personFileKeys } from './personCipher';
export { exportPersons, exportPersonsPlain, importPersons } from './personFiles';
