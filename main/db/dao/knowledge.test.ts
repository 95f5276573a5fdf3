/*
 * Tests the knowledge base, study notes, chart tags and summaries, chats and custom skills against
 * a real database file. Each test gets a fresh file in a temporary store and a clock that stands
 * still until `later` moves it. Exact time stamps can therefore be expected, and rows written
 * without a call of `later` between them share one stamp, which puts the order of equal times to
 * the test.
 */
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDb } from '../connection';
import { initDbAt } from '../opening';
import { tempStore } from '../tempStore';
import { createCustomSkill, listCustomSkills, updateCustomSkill } from './customSkills';
import {
  addKbFolder,
  assignEntryToFolder,
  deleteKbEntry,
  deleteKbFolder,
  getKbEntry,
  listKbEntries,
  listKbFolders,
  listKbNotes,
  moveEntryToFolder,
  removeEntryFromFolder,
  saveKbEntry,
} from './knowledge';
import {
  addMingpanTag,
  getPanSummary,
  listMingpanTags,
  searchPanSummaries,
  upsertPanSummary,
} from './panRecords';
import {
  clearChatSummary,
  createStudyChat,
  deleteStudyChat,
  getChatSummary,
  getStudyChat,
  listStudyChats,
  loadStudyChat,
  saveAnswer,
  saveChatSummary,
  saveStudyChatMsg,
  setStudyChatRecordNo,
} from './chats';
import { addStudyNote, migrateStudyNotesToKb } from './studyNotes';

let store: ReturnType<typeof tempStore>;

beforeEach(() => {
  // Only `Date` is faked; real timers go on working. Months count from 0, so 9 is October.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 9, 8, 4, 5, 6) });
  vi.spyOn(console, 'info').mockReturnValue();
  store = tempStore();
  initDbAt(join(store.temp, 'a.db'));
});

// The clock and the mocks are global and would leak into the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  store.remove();
});

/**
 * Stamps are precise to the second, so a smaller step might not show.
 */
const later = () => vi.setSystemTime(Date.now() + 1000);

test('saving an entry again keeps the fields that are not given', () => {
  const first = saveKbEntry({ id: 'off:p:1', level: 'official', title: '紫微', tags: '主星' });
  expect(saveKbEntry({ id: 'bare' })).toMatchObject({
    level: 'personal',
    title: '',
    fromAiRecord: '',
  });
  later();
  // Null keeps the title as if it weren't given, while '' does replace the tags.
  expect(saveKbEntry({ id: 'off:p:1', note: '记', title: null, tags: '' })).toEqual({
    ...first,
    note: '记',
    tags: '',
    updateTime: '2026-10-08 04:05:07',
  });
});

test('entries are found by keyword and folder; an official entry with a remark is listed as a note', () => {
  saveKbEntry({ id: 'a', level: 'official', tags: '主星,Zi Wei' });
  later();
  // A remark of white space alone is no remark, so 'b' is missing from the notes below.
  saveKbEntry({ id: 'b', level: 'official', note: ' \n' });
  saveKbEntry({ id: 'c', level: 'official', note: '批' });
  saveKbEntry({ id: 'd', level: 'self', source: 'self' });
  const folder = addKbFolder('夹');
  // The same name in traditional characters counts as taken.
  expect(() => addKbFolder('夾')).toThrow('目录「夾」已存在');
  // 'a' is assigned twice but must be listed once.
  for (const id of ['a', 'a', 'd']) assignEntryToFolder(id, folder.id);
  const ids = (rows: { id: string }[]) => rows.map(({ id }) => id).join('');
  // 'b', 'c' and 'd' share a stamp, so the last one saved comes first among them.
  expect(ids(listKbEntries())).toBe('dcba');
  // The search ignores case, and an empty source doesn't filter.
  expect(ids(listKbEntries({ keyword: 'zi wei', source: '' }))).toBe('a');
  expect(ids(listKbEntries({ folderId: folder.id }))).toBe('da');
  expect(ids(listKbNotes())).toBe('dc');
  expect(ids(listKbNotes(folder.id))).toBe('d');

  const other = addKbFolder('二');
  // Moving replaces the folder that the entry was in, and null takes it out of any.
  moveEntryToFolder('a', other.id);
  const foldersOf = () => listKbEntries().map(({ id, folderId }) => [id, folderId]);
  expect(foldersOf()).toEqual([
    ['d', folder.id],
    ['c', null],
    ['b', null],
    ['a', other.id],
  ]);
  expect(ids(listKbEntries({ folderId: folder.id }))).toBe('d');
  moveEntryToFolder('a', null);
  expect(ids(listKbEntries({ folderId: other.id }))).toBe('');
  deleteKbFolder(other.id);
  assignEntryToFolder('a', folder.id);

  removeEntryFromFolder('a', folder.id);
  expect(ids(listKbEntries({ folderId: folder.id }))).toBe('d');
  deleteKbFolder(folder.id);
  // The folders are gone, but all four entries remain.
  expect([listKbFolders(), ids(listKbEntries())]).toEqual([[], 'dcba']);
  deleteKbEntry('d');
  expect(getKbEntry('d')).toBeUndefined();
});

test('lists have all entries, with the beginnings of their texts', () => {
  // One transaction spares 2000 separate commits.
  getDb().transaction(() => {
    for (let n = 0; n < 2000; n++) saveKbEntry({ id: `n${n}`, level: 'self', body: `第${n}条` });
  })();
  saveKbEntry({ id: 'e', level: 'official', body: '原文', note: '批'.repeat(100) });
  expect([listKbEntries().length, listKbNotes().length]).toEqual([2001, 2001]);
  expect(listKbNotes().at(-1)).toMatchObject({ id: 'n0', excerpt: '第0条' });
  // The excerpt comes from the remark, not from the body, and is cut from 100 characters to 40.
  expect(listKbNotes()[0]).toMatchObject({ id: 'e', excerpt: '批'.repeat(40) });
});

test('every old study note is copied once, also those that share a lesson', () => {
  getDb().transaction(() => {
    for (let n = 0; n < 250; n++) addStudyNote('u_1', `笔记 ${n}`);
  })();
  // Two notes on one lesson compete for the id made from 'L1'. The later one gets it, and the
  // older gets an id with its own number, 251, as it follows the 250 notes above.
  addStudyNote('u_1', '【 紫微在命 】\n旧解', 'L1');
  addStudyNote('u_2', '【 紫微在命 】\n新解', 'L1');
  // 250 notes without a lesson and two with one make 252.
  expect(migrateStudyNotesToKb()).toBe(252);
  expect(getKbEntry('note_study_L1')).toMatchObject({
    title: '紫微在命',
    body: '新解',
    fateUid: 'u_2',
    level: 'self',
  });
  expect(getKbEntry('note_study_legacy_251')).toMatchObject({ title: '紫微在命', body: '旧解' });
  // Without a heading in 【】 the note gets a general title and keeps its whole text.
  expect(getKbEntry('note_study_legacy_1')).toMatchObject({ title: '研习笔记', body: '笔记 0' });
  expect(migrateStudyNotesToKb()).toBe(0);
});

test('a chart has each tag once for each kind, and one summary', () => {
  expect(addMingpanTag('u_1', '杀破狼')).toMatchObject({ kind: 'geju', source: 'ai' });
  // The same tag of the same kind isn't added again, and the result tells so.
  expect(addMingpanTag('u_1', '杀破狼')).toBeUndefined();
  addMingpanTag('u_1', '杀破狼', 'feature', 'manual');
  expect(listMingpanTags('u_1').map(({ kind }) => kind)).toEqual(['feature', 'geju']);
  upsertPanSummary('u_1', '旧', '贪狼');
  upsertPanSummary('u_1', '新');
  // Keywords that aren't given are emptied, not kept, so the search for '贪狼' finds nothing any
  // more.
  expect(getPanSummary('u_1')).toMatchObject({ summary: '新', keywords: '' });
  expect([searchPanSummaries('新').length, searchPanSummaries('贪狼').length]).toEqual([1, 0]);
});

test('a report keeps its chat, and gets another when that has been deleted', () => {
  const round = {
    scene: 'fortune_chart',
    title: '解析',
    caseJson: null,
    recordNo: 'N1',
    isAsked: false,
    isErr: false,
  };
  const textsOf = ({ id }: { id: number }) => loadStudyChat(id).map(({ content }) => content);
  const { chat } = saveAnswer({ ...round, question: '问', text: '甲' });
  const next = saveAnswer({ ...round, chat, question: '再问', text: '甲乙' });
  expect(next.chat.id).toBe(chat.id);
  expect(textsOf(chat)).toEqual(['问', '甲', '再问', '甲乙']);
  // In another database this id belongs to another chat.
  const foreign = { id: chat.id, createTime: '2020-01-01 00:00:00' };
  // The id exists here, but the creation time differs, so a new chat is made and the first one
  // keeps its four messages.
  const apart = saveAnswer({ ...round, chat: foreign, question: '异问', text: '丙' }).chat;
  expect([textsOf(chat).length, textsOf(apart)]).toEqual([4, ['异问', '丙']]);
  deleteStudyChat(chat.id);
  // `chat` still describes the deleted chat. Its question is stored in the new one as well.
  const other = saveAnswer({ ...round, chat, question: '三问', text: '甲乙丙' }).chat;
  expect(textsOf(other)).toEqual(['三问', '甲乙丙']);
});

test('chats are listed by scene, the last used first, and keep their first record number', () => {
  const study = createStudyChat('study_interpret', '问');
  const fortune = createStudyChat('fortune_chart');
  // Without this step both chats would have the same time, and the newer `fortune` would come
  // first.
  later();
  const charts = [{ cited: '甲', key: 'ziwei 1' }, { cited: '乙' }];
  saveStudyChatMsg(study.id, 'user', '一', 1, 0, charts);
  saveStudyChatMsg(study.id, 'assistant', '二', 0, 1);
  expect(listStudyChats().map(({ id, msgCount }) => [id, msgCount])).toEqual([
    [study.id, 2],
    [fortune.id, 0],
  ]);
  // The prefix is trimmed before it is used.
  expect(listStudyChats(30, ' fortune ').map(({ id }) => id)).toEqual([fortune.id]);
  expect(loadStudyChat(study.id)).toMatchObject([
    {
      content: '一',
      refChart: 1,
      caseNames: '["甲","乙"]',
      charts: JSON.stringify(charts),
      isErr: 0,
    },
    { role: 'assistant', caseNames: null, charts: null, isErr: 1 },
  ]);
  for (const recordNo of ['R1', 'R2']) setStudyChatRecordNo(fortune.id, recordNo);
  expect(getStudyChat(fortune.id)?.recordNo).toBe('R1');
  deleteStudyChat(study.id);
  expect(() => saveStudyChatMsg(study.id, 'assistant', '三', 0, 0)).toThrow('已被删除');
  // The refused message was rolled back, so nothing is left under the old id.
  expect(loadStudyChat(study.id)).toEqual([]);
});

test('the versions of a summary go on counting after it was cleared', () => {
  const { id } = createStudyChat('study_interpret');
  expect(getChatSummary(id)).toBeNull();
  saveChatSummary(id, '一', 3, 10);
  // The empty text counts as version 2 although it reads as no summary, which is why the next one
  // below has version 3.
  expect(saveChatSummary(id, '', 3, 10)).toBeNull();
  clearChatSummary(id);
  expect(saveChatSummary(id, '三', 9, 20)).toEqual({
    text: '三',
    upToMsgId: 9,
    tokens: 20,
    time: '2026-10-08 04:05:06',
    version: 3,
  });
});

test('skills are listed newest first; one without text is refused', () => {
  const skill = createCustomSkill('飞星', '', 'ZIWEI', '法');
  createCustomSkill('格局', '', 'BAZI', '法');
  expect(updateCustomSkill(skill.id, '飞星法', '', 'ZIWEI', '新')).toMatchObject({
    name: '飞星法',
    content: '新',
  });
  // No skill has this id, so nothing is changed or created.
  expect(updateCustomSkill(99, 'x', '', 'ZIWEI', 'x')).toBeUndefined();
  expect(listCustomSkills().map(({ name }) => name)).toEqual(['格局', '飞星法']);
  // The cast gets null past the type check, so that the column's own constraint has to refuse it.
  expect(() => createCustomSkill('空', '', 'ZIWEI', null as unknown as string)).toThrow('NOT NULL');
});
